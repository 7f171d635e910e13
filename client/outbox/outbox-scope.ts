import { t } from "#i18n/t.ts";
import { integrationsCacheScope } from "../saved/cache-scope.ts";
import { artifactCacheSession } from "../session/artifact-session.ts";
import { noteSession } from "../session/note-session.ts";
import { currentApiBase } from "../session/server.ts";
import { currentSessionGeneration, loadSessionToken } from "../session/session.ts";
import { selectedSpaceId } from "../session/space.ts";
import { loadVerifiedIntegrationsScope } from "../session/verified-scope.ts";
import { outboxEpoch, prepareRestore, restoreUnsentSends } from "./outbox.ts";
import type { UnsentSendScope } from "./unsent-send.ts";

let scope: UnsentSendScope | undefined;
let scopeEpoch = 0;

/** Nothing until it was prepared, and again once server or person have changed. */
export const currentOutboxScope = (): UnsentSendScope | undefined =>
  scopeEpoch === outboxEpoch() && scope?.apiBase === currentApiBase() ? scope : undefined;

/** Call it before a message is queued: it finds out whose message that is, and what still waits. */
export async function prepareUnsentSends(): Promise<void> {
  await prepareRestore();
  const spaceId = selectedSpaceId();
  const current = currentOutboxScope();
  if (current && spaceId) {
    scope = { ...current, spaceId }; // needs neither the server nor the key store
  } else {
    scope = await findScope(spaceId);
    scopeEpoch = outboxEpoch();
  }
  restoreUnsentSends();
}

async function findScope(spaceId: string | null): Promise<UnsentSendScope> {
  const generation = currentSessionGeneration();
  const apiBase = currentApiBase();
  const isCurrent = noteSession({ space: true });
  const verified = await loadVerifiedIntegrationsScope();
  const isUsable =
    verified?.apiBase === apiBase && (spaceId !== null || verified.selectionId === null);
  const owner = isUsable ? verified : await integrationsCacheScope();
  const cacheSession = await artifactCacheSession(await loadSessionToken());
  if (!isCurrent()) throw new Error(t("Failed to send message"));
  return {
    apiBase,
    spaceId: spaceId ?? owner.spaceId,
    userId: owner.userId,
    cacheSession,
    generation,
  };
}

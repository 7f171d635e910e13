import { t } from "#i18n/t.ts";
import { rpc } from "../api/rpc.ts";
import { currentApiBase } from "../session/server.ts";
import { currentSessionGeneration } from "../session/session.ts";
import { selectedSpaceId } from "../session/space.ts";
import {
  loadVerifiedIntegrationsScope,
  saveVerifiedIntegrationsScope,
  type VerifiedScope,
} from "../session/verified-scope.ts";

/** The server, person and space that saved data belongs to. */
export interface IntegrationsScope extends VerifiedScope {
  sessionGeneration: number;
}

type Circumstances = Pick<IntegrationsScope, "apiBase" | "sessionGeneration" | "selectionId">;

const circumstances = (): Circumstances => ({
  apiBase: currentApiBase(),
  sessionGeneration: currentSessionGeneration(),
  selectionId: selectedSpaceId(),
});

/** Person and space follow from these three. */
export function isIntegrationsScopeCurrent(scope: Circumstances): boolean {
  const now = circumstances();
  return (
    scope.apiBase === now.apiBase &&
    scope.sessionGeneration === now.sessionGeneration &&
    scope.selectionId === now.selectionId
  );
}

const askMe = () => rpc("me");

/** One question for all who ask under the same circumstances. */
let shared: { asked: Circumstances; me: ReturnType<typeof askMe> } | undefined;

function sharedMe() {
  if (shared && isIntegrationsScopeCurrent(shared.asked)) return shared;
  const own = { asked: circumstances(), me: askMe() };
  shared = own;
  own.me.catch(() => {
    if (shared === own) shared = undefined;
  });
  return own;
}

/** Asks the server who the person is. */
export async function integrationsCacheScope(): Promise<IntegrationsScope> {
  const { asked, me } = sharedMe();
  const { userId, spaceId: ownSpaceId } = await me;
  const spaceId = asked.selectionId ?? ownSpaceId;
  if (!isIntegrationsScopeCurrent(asked) || !userId || !spaceId) {
    throw new Error(t("Could not load integrations"));
  }
  const scope = { ...asked, userId, spaceId };
  void saveVerifiedIntegrationsScope(asked.sessionGeneration, scope);
  return scope;
}

/** What is known from before, without asking. */
export async function persistedIntegrationsCacheScope(): Promise<IntegrationsScope | null> {
  const sessionGeneration = currentSessionGeneration();
  const verified = await loadVerifiedIntegrationsScope();
  const scope = verified && { ...verified, sessionGeneration };
  return scope && isIntegrationsScopeCurrent(scope) ? scope : null;
}

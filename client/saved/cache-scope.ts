import { t } from "#i18n/t.ts";
import { rpc } from "../api/rpc.ts";
import { currentSession, isSessionCurrent, type SessionNote } from "../session/note-session.ts";
import { currentSessionGeneration } from "../session/session.ts";
import {
  loadVerifiedIntegrationsScope,
  saveVerifiedIntegrationsScope,
  type VerifiedScope,
} from "../session/verified-scope.ts";

/** The server, person and space that saved data belongs to. */
export interface IntegrationsScope extends VerifiedScope {
  sessionGeneration: number;
}

/** Person and space follow from session, server and selection. */
export const isIntegrationsScopeCurrent = (scope: SessionNote): boolean => isSessionCurrent(scope);

const askMe = () => rpc("me");

/** One question for all who ask under the same circumstances. */
let shared: { asked: SessionNote; me: ReturnType<typeof askMe> } | undefined;

function sharedMe() {
  if (shared && isIntegrationsScopeCurrent(shared.asked)) return shared;
  const own = { asked: currentSession(), me: askMe() };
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

import { t } from "#i18n/t.ts";
import { rpc } from "../api/rpc.ts";
import { knownMe } from "../session/known-me.ts";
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

/** The question that is under way. All who ask under the same circumstances share it. */
let running: { asked: SessionNote; me: ReturnType<typeof askMe> } | undefined;

function sharedMe() {
  if (running && isIntegrationsScopeCurrent(running.asked)) return running.me;
  const own = { asked: currentSession(), me: askMe() };
  running = own;
  const end = () => {
    if (running === own) running = undefined;
  };
  own.me.then(end, end);
  return own.me;
}

/** Asks the server who the person is, unless it has said so already. */
export async function integrationsCacheScope(): Promise<IntegrationsScope> {
  const asked = currentSession();
  const { userId, spaceId: ownSpaceId } = knownMe() ?? (await sharedMe());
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

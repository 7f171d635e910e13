import { artifactCacheSession } from "../session/artifact-session.ts";
import { currentSession } from "../session/note-session.ts";
import { loadSessionToken } from "../session/session.ts";
import { loadVerifiedIntegrationsScope } from "../session/verified-scope.ts";
import {
  type IntegrationsScope,
  integrationsCacheScope,
  isIntegrationsScopeCurrent,
} from "./cache-scope.ts";
import { clearLegacySavedChats, type SavedChatsScope } from "./chat-files.ts";

/** What is known from before, without asking the server. Null when that is not enough. */
export async function savedChatsScope(): Promise<SavedChatsScope | null> {
  try {
    clearLegacySavedChats();
  } catch {} // They take room, but nobody reads them.
  const { sessionGeneration, apiBase, selectionId } = currentSession();
  const verified = await loadVerifiedIntegrationsScope();
  if (verified?.apiBase !== apiBase) return null;
  // Where the server put the person holds only as long as they select nothing themselves.
  const spaceId = selectionId ?? (verified.selectionId === null ? verified.spaceId : null);
  if (!spaceId) return null;
  const { userId } = verified;
  return withSessionNamespace({ apiBase, userId, spaceId, sessionGeneration, selectionId });
}

/** Asks the server who the person is when need be. */
export async function liveSavedChatsScope(): Promise<SavedChatsScope | null> {
  const known = await savedChatsScope();
  if (known) return known;
  const scope = await integrationsCacheScope().catch(() => null);
  return scope && withSessionNamespace(scope);
}

/** Null when the scope is no longer current. */
export async function withSessionNamespace(
  scope: IntegrationsScope,
): Promise<SavedChatsScope | null> {
  try {
    const namespace = await artifactCacheSession(await loadSessionToken());
    return isIntegrationsScopeCurrent(scope) ? { ...scope, namespace } : null;
  } catch {
    return null;
  }
}

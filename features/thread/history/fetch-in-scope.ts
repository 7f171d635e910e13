import { isIntegrationsScopeCurrent } from "#client/saved/cache-scope.ts";
import type { SavedChatsScope } from "#client/saved/chat-files.ts";
import { liveSavedChatsScope } from "#client/saved/saved-chats-scope.ts";
import { noteSession } from "#client/session/note-session.ts";

export interface Fetched<Answer> {
  answer: Answer;
  /** Where the answer may be saved; null when it isn't known who the person is. */
  origin: SavedChatsScope | null;
}

/** Nothing when server, session or space have changed since the question. */
export async function fetchInScope<Answer>(
  ask: () => Promise<Answer>,
): Promise<Fetched<Answer> | undefined> {
  const isCurrent = noteSession({ space: true });
  const [answer, scope] = await Promise.all([ask(), liveSavedChatsScope()]);
  if (!isCurrent()) return undefined;
  return { answer, origin: scope && isIntegrationsScopeCurrent(scope) ? scope : null };
}

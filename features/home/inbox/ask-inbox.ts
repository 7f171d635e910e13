import { rpc } from "#client/api/rpc.ts";
import { noteSession } from "#client/session/note-session.ts";
import { loadSessionToken } from "#client/session/session.ts";
import { onChatNews } from "#client/stores/chat-news.ts";

const FRESH_MS = 5000;

const ask = () => Promise.all([rpc("spaces/list"), rpc("me")]);

let ahead: { answer: ReturnType<typeof ask>; isFresh: () => boolean } | undefined;

// The answer is from before, such as when a chat has been read since.
onChatNews(() => {
  ahead = undefined;
});

/** At the start: the server can answer while the app is still being drawn. */
export async function askInboxAhead(): Promise<void> {
  if ((await loadSessionToken()) === "") return;
  const isSameSession = noteSession({ space: true });
  const askedAt = Date.now();
  const answer = ask();
  answer.catch(() => {}); // The inbox hears of it, if it still asks.
  ahead = { answer, isFresh: () => isSameSession() && Date.now() - askedAt < FRESH_MS };
}

/** What the inbox is made of. */
export function askInbox(): ReturnType<typeof ask> {
  const asked = ahead;
  ahead = undefined;
  return asked?.isFresh() ? asked.answer : ask();
}

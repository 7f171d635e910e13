import { isSameData } from "../state/same-data.ts";
import { mapChanged, withChanges } from "./keep-identity.ts";
import type { LoadedThread } from "./loaded-thread.ts";

/**
 * Every message of a fetched thread is a new object. Those that say the same as before are taken
 * over from the thread on screen, so that only the rows of changed messages are drawn again.
 */
export function keepMessageIdentity(
  fresh: LoadedThread,
  shown: LoadedThread | null | undefined,
): LoadedThread {
  if (shown?.threadId !== fresh.threadId) return fresh;
  const known = new Map(shown.messages.map((message) => [message.id, message]));
  const messages = mapChanged(fresh.messages, (message) => {
    const before = known.get(message.id);
    return before && isSameData(before, message) ? before : message;
  });
  return withChanges(fresh, { messages });
}

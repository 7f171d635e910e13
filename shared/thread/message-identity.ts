import { isRecord } from "../text/json-object.ts";
import { mapChanged, withChanges } from "./keep-identity.ts";
import type { LoadedThread } from "./loaded-thread.ts";

/** Compares plain data. What is null says no more than what is absent. */
function isSameData(one: unknown, other: unknown): boolean {
  if (one === other || (one == null && other == null)) return true;
  if (Array.isArray(one) && Array.isArray(other)) {
    return one.length === other.length && one.every((item, at) => isSameData(item, other[at]));
  }
  if (!isRecord(one) || !isRecord(other)) return false;
  return [one, other].every((record) =>
    Object.keys(record).every((field) => isSameData(one[field], other[field])),
  );
}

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

import type { ThreadMessagePage } from "#contract/messages/message.ts";
import { isDurableMessage } from "./live-messages.ts";
import type { LoadedMessage, LoadedThread } from "./loaded-thread.ts";

/** A message's place in the thread. What is still live has none. */
export function durableSeq(message: LoadedMessage): number | undefined {
  return isDurableMessage(message) ? message.seq : undefined;
}

export function durableSeqs(messages: readonly LoadedMessage[]): number[] {
  return messages.flatMap((message) => durableSeq(message) ?? []);
}

export function lowestSeq(messages: readonly LoadedMessage[]): number | undefined {
  let lowest: number | undefined;
  for (const message of messages) {
    const seq = durableSeq(message);
    if (seq !== undefined && (lowest === undefined || seq < lowest)) lowest = seq;
  }
  return lowest;
}

/** The first copy of a message counts. */
export function mergeMessagesById<Message extends { id: string }>(
  first: readonly Message[],
  second: readonly Message[],
): Message[] {
  const merged = new Map<string, Message>();
  for (const message of first) if (!merged.has(message.id)) merged.set(message.id, message);
  for (const message of second) if (!merged.has(message.id)) merged.set(message.id, message);
  return [...merged.values()];
}

export function mergeMessagePages(
  older: readonly LoadedMessage[],
  newer: readonly LoadedMessage[],
): LoadedMessage[] {
  const newerStart = lowestSeq(newer) ?? -1;
  const before = older.filter((message) => (durableSeq(message) ?? newerStart) < newerStart);
  return mergeMessagesById(before, newer);
}

/** A fetched snapshot in place of the one on screen, after the older messages loaded there. */
export function mergeThreadHistory(
  previous: LoadedThread | null | undefined,
  fresh: LoadedThread,
  keepOlder = false,
): LoadedThread {
  if (previous?.threadId !== fresh.threadId || !keepOlder) return fresh;
  const messages = mergeMessagePages(previous.messages, fresh.messages);
  return { ...fresh, messages, olderCursor: previous.olderCursor };
}

/** An older page in front of what is loaded. */
export function prependThreadHistoryPage<Thread extends LoadedThread | null | undefined>(
  thread: Thread,
  page: ThreadMessagePage,
): Thread {
  if (thread?.threadId !== page.threadId || thread.olderCursor == null) return thread;
  const messages = mergeMessagesById<LoadedMessage>(page.messages, thread.messages);
  return { ...thread, messages, olderCursor: page.olderCursor };
}

/** The message in the place of its earlier copy, else at the end. */
export function upsertMessageById<Message extends { id: string }>(
  messages: readonly Message[],
  message: Message,
): Message[] {
  const updated = messages.slice();
  const place = messages.findLastIndex(({ id }) => id === message.id);
  updated[place === -1 ? messages.length : place] = message;
  return updated;
}

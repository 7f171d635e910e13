import type { MessageBlock } from "#contract/messages/blocks.ts";
import { filterChanged } from "./keep-identity.ts";
import { blocksActivity, type LiveActivity } from "./live-message.ts";
import type { LoadedMessage } from "./loaded-thread.ts";

/** The streaming reply of a run. */
export function isLiveReply(message: Pick<LoadedMessage, "id">): boolean {
  return message.id.startsWith("progress:");
}

/** Kept by the server. The others are built from the events of a running turn. */
export function isDurableMessage(message: Pick<LoadedMessage, "id">): boolean {
  return !isLiveReply(message) && !message.id.startsWith("subagent:");
}

interface ThreadParts {
  /** The messages before the first live one. */
  settled: LoadedMessage[];
  /** The first live message and all that follow it. */
  moving: LoadedMessage[];
}

/** Remembered for each list, so that a piece of a reply needs no walk through the whole thread. */
const knownParts = new WeakMap<LoadedMessage[], ThreadParts>();

export function threadParts(messages: LoadedMessage[]): ThreadParts {
  const known = knownParts.get(messages);
  if (known) return known;
  const live = messages.findIndex((message) => !isDurableMessage(message));
  const parts =
    live === -1
      ? { settled: messages, moving: [] }
      : { settled: messages.slice(0, live), moving: messages.slice(live) };
  knownParts.set(messages, parts);
  return parts;
}

function joined({ settled, moving }: ThreadParts): LoadedMessage[] {
  if (moving.length === 0) return settled;
  const messages = settled.concat(moving);
  // Otherwise messages that settled since are found by the next look at the list.
  if (moving[0] && !isDurableMessage(moving[0])) knownParts.set(messages, { settled, moving });
  return messages;
}

/** Changes a thread from its first live message on, without a look at what stands before. */
export function changeMoving(
  messages: LoadedMessage[],
  change: (moving: LoadedMessage[]) => LoadedMessage[],
): LoadedMessage[] {
  const { settled, moving } = threadParts(messages);
  const changed = change(moving);
  return changed === moving ? messages : joined({ settled, moving: changed });
}

/**
 * Takes a live message out of a thread. Replies without a run go too: nothing tells when they end,
 * so the next event ends them.
 */
export function takeLiveMessage(messages: LoadedMessage[], liveId: string) {
  const isOther = (message: LoadedMessage) =>
    message.id !== liveId && (message.runId !== undefined || !isLiveReply(message));
  return {
    previous: threadParts(messages).moving.findLast(({ id }) => id === liveId),
    remaining: changeMoving(messages, (moving) => filterChanged(moving, isOther)),
  };
}

/** Counts the ends of growing replies, which keep their places while others grow beside them. */
const writtenAt = new WeakMap<MessageBlock, number>();
let writtenCount = 0;

const writtenTime = ({ blocks }: LoadedMessage): number => {
  const end = blocks.at(-1);
  return (end && writtenAt.get(end)) ?? 0;
};

/**
 * Puts the new state of a live message into a thread, below what was written since. Those that grow
 * side by side keep their places, or they would change them with every piece.
 */
export function putLiveMessage(messages: LoadedMessage[], live: LoadedMessage): LoadedMessage[] {
  const { moving } = threadParts(messages);
  const end = live.blocks.at(-1);
  if (end) writtenAt.set(end, ++writtenCount);
  const place = moving.findLastIndex(({ id }) => id === live.id);
  const since = place === -1 ? [] : moving.slice(place + 1);
  // A reply also stands below the subagents of its own run.
  const goesBelow = (other: LoadedMessage) =>
    isDurableMessage(other) || (isLiveReply(live) && other.runId === live.runId);
  const keepsPlace = !since.some(goesBelow);
  return changeMoving(takeLiveMessage(messages, live.id).remaining, (others) => {
    const next = keepsPlace ? others.findIndex((other) => since.includes(other)) : -1;
    return next === -1
      ? [...others, live]
      : [...others.slice(0, next), live, ...others.slice(next)];
  });
}

/** The running reply that grew last. In a fetched thread, where nothing tells, it is the lowest. */
export function latestReply(messages: LoadedMessage[]): LoadedMessage | undefined {
  const replies = threadParts(messages).moving.filter(isLiveReply);
  return replies.toSorted((one, other) => writtenTime(one) - writtenTime(other)).at(-1);
}

/** What the latest running turn says that it is doing. */
export function liveActivity(messages: LoadedMessage[]): LiveActivity | undefined {
  return blocksActivity(latestReply(messages)?.blocks ?? []);
}

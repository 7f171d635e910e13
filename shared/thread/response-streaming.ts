/*
 * Hides the text and progress of live replies while streaming is switched off, and leaves tool
 * activity and other kinds of blocks in place. withLiveStreamingProgress returns the thread as it
 * is or passes its messages to stripLiveStreamingProgress, which strips each live reply first and
 * then drops those left without blocks. Results are reused across calls through a module-wide
 * WeakMap.
 */
import type { MessageBlock } from "#contract/messages/blocks.ts";
import { filterChanged, mapChanged, withChanges } from "./keep-identity.ts";
import { isToolActivityBlock } from "./live-message.ts";
import { changeMoving, isLiveReply } from "./live-messages.ts";
import type { LoadedMessage, LoadedThread } from "./loaded-thread.ts";

/** By their first block: a reply that only grows where nobody sees it stays the same message. */
const strippedReplies = new WeakMap<MessageBlock, LoadedMessage>();

function withoutReplyText(message: LoadedMessage): LoadedMessage {
  // Tool activity is tested first, so such a block stays even when its kind is text or progress.
  const blocks = filterChanged(
    message.blocks,
    (block) => isToolActivityBlock(block) || (block.kind !== "text" && block.kind !== "progress"),
  );
  const first = blocks[0];
  // Without a first block there is no key for the WeakMap; the empty copy returned here is what
  // the caller's filter then removes.
  if (blocks === message.blocks || !first)
    return blocks.length > 0 ? message : { ...message, blocks };
  const known = strippedReplies.get(first);
  // Blocks are compared by reference: one that was added or replaced leads to a new copy.
  const isSame =
    known?.id === message.id &&
    known.blocks.length === blocks.length &&
    known.blocks.every((block, index) => block === blocks[index]);
  if (isSame) return known;
  const stripped = { ...message, blocks };
  strippedReplies.set(first, stripped);
  return stripped;
}

export function stripLiveStreamingProgress(messages: LoadedMessage[]): LoadedMessage[] {
  return changeMoving(messages, (moving) => {
    const shown = mapChanged(moving, (message) =>
      isLiveReply(message) ? withoutReplyText(message) : message,
    );
    // This has to follow the stripping, since a live reply with nothing but text becomes empty
    // only there.
    return filterChanged(shown, (message) => !isLiveReply(message) || message.blocks.length > 0);
  });
}

/** The thread as the preference wants it: tool steps and activity lines are shown in any case. */
export function withLiveStreamingProgress(thread: LoadedThread, streaming: boolean): LoadedThread;
export function withLiveStreamingProgress(
  thread: LoadedThread | null | undefined,
  streaming: boolean,
): LoadedThread | null | undefined;
export function withLiveStreamingProgress(
  thread: LoadedThread | null | undefined,
  streaming: boolean,
): LoadedThread | null | undefined {
  if (!thread || streaming) return thread;
  return withChanges(thread, { messages: stripLiveStreamingProgress(thread.messages) });
}

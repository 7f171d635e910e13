import type { MessageBlock, MessageBlockOf } from "#contract/messages/blocks.ts";
import { knownKind } from "./known-kinds.ts";
import type { LoadedMessage } from "./loaded-thread.ts";
import { messageReaction } from "./reactions.ts";

/** A thread without the chatter of bots among each other, which is folded under marker messages. */
export interface PeerFold {
  messages: LoadedMessage[];
  /** By their marker. */
  folded: Map<string, LoadedMessage[]>;
  /** The marker of each folded message. */
  markerOf: Map<string, string>;
  /** Hidden receipts, with the sent message that each of them answers. */
  mergedInto: Map<string, string>;
}

export interface PeerFoldOptions {
  includePeerReceipts?: boolean;
  knownPeerRunIds?: Iterable<string>;
  backgroundRunIds?: Iterable<string>;
  includeDelegatedReplyText?: boolean;
}

/** Questions and approvals, which need the user whoever asked for the work. */
export function isBackgroundInputBlock(block: MessageBlock): boolean {
  const purpose = knownKind(block)?.purpose;
  return purpose === "request" || purpose === "handover";
}

/** These, and what the person may answer if they like. */
const isPeerInputBlock = (block: MessageBlock) =>
  isBackgroundInputBlock(block) || knownKind(block)?.purpose === "offer";

/** A receipt: the trace that a message between bots leaves in a thread. */
export function isPeerBlock(
  block: MessageBlock,
): block is MessageBlockOf<"bot_message_sent" | "bot_message_received"> {
  return block.kind === "bot_message_sent" || block.kind === "bot_message_received";
}

export function isPeerReceiptBlocks(blocks: readonly MessageBlock[]): boolean {
  return blocks.some(isPeerBlock);
}

const has = (message: LoadedMessage, ...kinds: MessageBlock["kind"][]) =>
  message.blocks.some(({ kind }) => kinds.includes(kind));

/** Whether another bot asks for something, rather than answering or informing. */
function startsPeerWork(message: LoadedMessage): boolean {
  if (message.replyToMessageId) return false;
  return message.blocks.some(
    (block) =>
      block.kind === "bot_message_received" &&
      (!block.intent || block.intent === "request" || block.intent === "question"),
  );
}

/** What the receipts of a thread tell about its runs. */
function readReceipts(messages: readonly LoadedMessage[], includeReceipts: boolean) {
  const sent = new Set<string>();
  const received: LoadedMessage[] = [];
  for (const message of messages) {
    if (has(message, "bot_message_sent")) sent.add(message.id);
    if (has(message, "bot_message_received")) received.push(message);
  }
  const firstReceipts = new Map<string, string>();
  const replyRuns = new Set<string>();
  const mergedInto = new Map<string, string>();
  for (const message of received) {
    const { id, runId, replyToMessageId: target } = message;
    const isWork = startsPeerWork(message);
    if (includeReceipts && !isWork && target && sent.has(target)) mergedInto.set(id, target);
    if (!runId || firstReceipts.has(runId)) continue;
    firstReceipts.set(runId, id);
    if (!isWork) replyRuns.add(runId);
  }
  return { firstReceipts, replyRuns, mergedInto };
}

const shownIf = (shown: boolean) => (shown ? "shown" : "hidden");

export function foldPeerReplies(
  messages: LoadedMessage[],
  options: PeerFoldOptions = {},
): PeerFold {
  const knownPeerRuns = new Set(options.knownPeerRunIds);
  const backgroundRuns = new Set(options.backgroundRunIds);
  const isPlain =
    knownPeerRuns.size + backgroundRuns.size === 0 &&
    !messages.some(({ blocks }) => isPeerReceiptBlocks(blocks));
  if (isPlain) return { messages, folded: new Map(), markerOf: new Map(), mergedInto: new Map() };

  const includeReceipts = options.includePeerReceipts === true;
  const includeDelegated = options.includeDelegatedReplyText !== false;
  const { firstReceipts, replyRuns, mergedInto } = readReceipts(messages, includeReceipts);
  const peerRuns = new Set([...knownPeerRuns, ...firstReceipts.keys()]);
  const markerOf = new Map<string, string>();

  /** Shown, hidden, or folded under the message with the returned id. */
  function placeOf(message: LoadedMessage): { marker: string } | "shown" | "hidden" {
    const { runId = "", replyToMessageId = "" } = message;
    if (backgroundRuns.has(runId)) return shownIf(message.blocks.some(isBackgroundInputBlock));
    if (isPeerReceiptBlocks(message.blocks)) {
      return shownIf(includeReceipts && !mergedInto.has(message.id));
    }
    const reactedMarker = markerOf.get(replyToMessageId);
    if (reactedMarker !== undefined && messageReaction(message)) return { marker: reactedMarker };
    if (!peerRuns.has(runId)) return "shown";
    const needsUser = includeReceipts ? message.blocks.some(isPeerInputBlock) : has(message, "ask");
    if (needsUser) return "shown";
    const isReply = replyRuns.has(runId);
    if (!message.blocks.some((block) => knownKind(block)?.purpose === "content")) return "hidden";
    if (!isReply && !includeDelegated) return "hidden";
    const marker = includeReceipts ? firstReceipts.get(runId) : undefined;
    return message.role === "bot" && !isReply && marker !== undefined ? { marker } : "shown";
  }

  const folded = new Map<string, LoadedMessage[]>();
  const shown = messages.filter((message) => {
    const place = placeOf(message);
    if (typeof place === "string") return place === "shown";
    markerOf.set(message.id, place.marker);
    const group = folded.get(place.marker);
    if (group) group.push(message);
    else folded.set(place.marker, [message]);
    return false;
  });
  const isWhole = shown.length === messages.length;
  return { messages: isWhole ? messages : shown, folded, markerOf, mergedInto };
}

export function userVisibleMessages(
  messages: LoadedMessage[],
  options?: PeerFoldOptions,
): LoadedMessage[] {
  return foldPeerReplies(messages, options).messages;
}

/** With the folded messages of each expanded marker after it. */
export function expandPeerReplies(fold: PeerFold, expanded: ReadonlySet<string>): LoadedMessage[] {
  if (expanded.size === 0) return fold.messages;
  return fold.messages.flatMap((message) => [
    message,
    ...((expanded.has(message.id) && fold.folded.get(message.id)) || []),
  ]);
}

/** Where to go for a message that may be hidden in the one that it answers. */
export function jumpTargetId(fold: PeerFold, messageId: string): string {
  return fold.mergedInto.get(messageId) ?? messageId;
}

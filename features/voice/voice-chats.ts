import { plainTextFromMarkdown, textBoundary } from "#shared/text/plain-text.ts";
import type { LoadedMessage } from "#shared/thread/loaded-thread.ts";
import { speechFromBlocks } from "#shared/voice/speech.ts";
import { spokenText } from "./reading/spoken-text.ts";

/** What a call has left in a thread, shown as one card. */
export interface VoiceChatItem {
  kind: "voiceChat";
  /** Depends on how much of the older history is loaded. */
  key: string;
  callId: string;
  /** Never empty, oldest first. */
  messages: LoadedMessage[];
  /** The message that closes the chat, and the last of `messages`; absent while the call runs. */
  marker?: LoadedMessage;
}

interface MessageItem {
  kind: "message";
  message: LoadedMessage;
}

export type ThreadListItem = MessageItem | VoiceChatItem;

/** A message stays the same item, so that a growing reply leaves the other rows alone. */
const messageItems = new WeakMap<LoadedMessage, MessageItem>();

function messageItem(message: LoadedMessage): MessageItem {
  const known = messageItems.get(message);
  if (known) return known;
  const item: MessageItem = { kind: "message", message };
  messageItems.set(message, item);
  return item;
}

/** The same for the chats, by their first message. */
const knownChats = new WeakMap<LoadedMessage, VoiceChatItem>();

function keepChat(item: ThreadListItem): ThreadListItem {
  const first = item.kind === "voiceChat" ? item.messages[0] : undefined;
  if (item.kind === "message" || !first) return item;
  const known = knownChats.get(first);
  const isSame =
    known?.key === item.key &&
    known.messages.length === item.messages.length &&
    known.messages.every((message, index) => message === item.messages[index]);
  if (isSame) return known;
  knownChats.set(first, item);
  return item;
}

/** Whether the message closes a call, and so says nothing by itself. */
export const isCallMarker = ({ role, blocks }: LoadedMessage) =>
  role === "bot" && blocks[0]?.kind === "voice_call";

interface OpenChat {
  item: VoiceChatItem;
  /** The runs that the user's spoken turns started: the bot answers in them. */
  runIds: Set<string | undefined>;
}

const belongsTo = (
  chatId: string,
  runIds: OpenChat["runIds"],
  { callId, role, runId }: LoadedMessage,
) => callId === chatId || (role === "bot" && runId !== undefined && runIds.has(runId));

/** None for a call that the bot has begun: that run is about something else. */
const answeringRun = ({ runId, blocks }: LoadedMessage) =>
  blocks[0]?.kind === "call_request" ? undefined : runId;

/** Takes the messages oldest first. Whatever doesn't belong to a running chat ends it. */
export function groupVoiceChats(messages: readonly LoadedMessage[]): ThreadListItem[] {
  const items: ThreadListItem[] = [];
  const chatsOfCall = new Map<string, number>();
  let open: OpenChat | undefined;

  function openChat(callId: string): OpenChat {
    const count = (chatsOfCall.get(callId) ?? 0) + 1;
    chatsOfCall.set(callId, count);
    const key = count === 1 ? `call:${callId}` : `call:${callId}:${count}`;
    const item: VoiceChatItem = { kind: "voiceChat", key, callId, messages: [] };
    items.push(item);
    return { item, runIds: new Set() };
  }

  for (const message of messages) {
    const { callId } = message;
    if (open && !belongsTo(open.item.callId, open.runIds, message)) open = undefined;
    if (!open && !callId) {
      items.push(messageItem(message));
      continue;
    }
    open ??= openChat(callId ?? "");
    open.item.messages.push(message);
    if (isCallMarker(message)) {
      open.item.marker = message;
      open = undefined;
    } else if (callId === open.item.callId) {
      open.runIds.add(answeringRun(message));
    }
  }
  takeFirstReplies(items);
  return chatsOfCall.size > 0 ? items.map(keepChat) : items;
}

/**
 * The loaded part of a thread may begin in the middle of a call, with replies to turns that aren't
 * loaded. When the call began is known once it is over.
 */
function takeFirstReplies(items: ThreadListItem[]): void {
  const end = items.findIndex((item) => item.kind === "voiceChat" || item.message.role !== "bot");
  const chat = items[end];
  if (chat?.kind !== "voiceChat" || !chat.marker) return;
  const begin = Date.parse(chat.marker.createdAt ?? "") - voiceChatDuration(chat) * 1000;
  const first = items.findIndex(
    (item) => item.kind === "message" && Date.parse(item.message.createdAt ?? "") > begin,
  );
  if (first < 0 || first >= end) return;
  const replies = items.splice(first, end - first);
  chat.messages.unshift(
    ...replies.flatMap((item) => (item.kind === "message" ? item.message : [])),
  );
}

/**
 * The newest reply with words of a call that still runs. The bot may have written something else
 * meanwhile, such as its answer to the last words of the call before.
 */
export function latestSpokenCallReply(
  messages: readonly LoadedMessage[],
  callId: string,
): LoadedMessage | undefined {
  const runIds = new Set(messages.filter((each) => each.callId === callId).map(answeringRun));
  const own = messages.filter((message) => belongsTo(callId, runIds, message));
  const chat = groupVoiceChats(own).findLast(({ kind }) => kind === "voiceChat");
  if (chat?.kind !== "voiceChat" || chat.marker) return undefined;
  return chat.messages.findLast((message) => message.role === "bot" && spokenText(message) !== "");
}

/** What a message of a call says. Where the bot has rung, that is why. */
export function callText({ blocks }: LoadedMessage): string {
  const [first] = blocks;
  return (first?.kind === "call_request" ? first.reason : speechFromBlocks(blocks)).trim();
}

const SUMMARY_LENGTH = 120;

/** One line; empty when nothing was said. */
export function voiceChatSummary({ messages, marker }: VoiceChatItem): string {
  const call = marker?.blocks[0];
  const title = call?.kind === "voice_call" ? call.title.trim() : "";
  if (title !== "") return title;
  const reply = messages.find((message) => message.role === "bot" && message !== marker);
  const text = plainTextFromMarkdown(reply ? callText(reply) : "");
  const sentence = /^[^]*?[.!?](?=\s|$)/.exec(text)?.[0] ?? text;
  if (sentence.length <= SUMMARY_LENGTH) return sentence;
  return `${sentence.slice(0, textBoundary(sentence, SUMMARY_LENGTH - 1)).trimEnd()}…`;
}

/** In whole seconds: as the server says, else from the first message to the last. */
export function voiceChatDuration({ messages, marker }: VoiceChatItem): number {
  const call = marker?.blocks[0];
  const request = messages[0]?.blocks[0];
  const told =
    (call?.kind === "voice_call" ? call.durationSeconds : undefined) ??
    (request?.kind === "call_request" ? request.durationSeconds : undefined);
  if (told !== undefined) return told;
  const from = Date.parse(messages[0]?.createdAt ?? "");
  const to = Date.parse(messages.at(-1)?.createdAt ?? "");
  const seconds = Math.floor((to - from) / 1000);
  return seconds > 0 ? seconds : 0; // also when a date is missing
}

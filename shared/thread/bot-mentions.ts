import type { MessageBlock, MessageBlockOf } from "#contract/messages/blocks.ts";
import { isToolActivityBlock } from "./live-message.ts";
import type { LoadedMessage } from "./loaded-thread.ts";

export interface MentionProjection {
  visibleMessages: LoadedMessage[];
  /** The new bots that a message presents, by its id. */
  mentions: Map<string, MessageBlockOf<"child_bot">[]>;
  /** The message in which each hidden announcement went up. */
  foldedInto: Map<string, string>;
}

/** The new bots of a message that says nothing else. */
function announcedBots(message: LoadedMessage): MessageBlockOf<"child_bot">[] {
  if (message.role !== "bot") return [];
  const created = message.blocks.filter(
    (block): block is MessageBlockOf<"child_bot"> =>
      block.kind === "child_bot" && block.status === "created",
  );
  return created.length === message.blocks.length ? created : [];
}

function isProse(block: MessageBlock): boolean {
  return (block.kind === "text" || block.kind === "progress") && !isToolActivityBlock(block);
}

/** The bot's next message with text, unless someone else speaks before. */
function nextProse(messages: readonly LoadedMessage[], start: number): LoadedMessage | undefined {
  const { botId } = messages[start] ?? {};
  for (let index = start + 1; index < messages.length; index += 1) {
    const message = messages[index];
    if (message?.role !== "bot" || message.botId !== botId) return undefined;
    if (message.blocks.some(isProse)) return message;
  }
  return undefined;
}

export function projectBotMentions(messages: LoadedMessage[]): MentionProjection {
  const mentions: MentionProjection["mentions"] = new Map();
  const foldedInto: MentionProjection["foldedInto"] = new Map();
  messages.forEach((message, index) => {
    const bots = announcedBots(message);
    const target = bots.length > 0 ? nextProse(messages, index) : undefined;
    if (!target) return;
    mentions.set(target.id, [...(mentions.get(target.id) ?? []), ...bots]);
    foldedInto.set(message.id, target.id);
  });
  const visibleMessages =
    foldedInto.size === 0 ? messages : messages.filter(({ id }) => !foldedInto.has(id));
  return { visibleMessages, mentions, foldedInto };
}

/** Names are needed as soon as more than one bot may speak. */
export function shouldShowBotSenderName(thread: {
  isGroup: boolean;
  speakerBotIds: Iterable<string | undefined>;
}): boolean {
  if (thread.isGroup) return true;
  const speakers = new Set(thread.speakerBotIds);
  speakers.delete(undefined);
  return speakers.size > 1;
}

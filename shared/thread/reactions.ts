/*
 * Tells which messages are reactions and turns them into counts on the messages they answer. The
 * projection first collects all reactions, then counts those with a usable target, and at the end
 * drops just the counted ones from the list.
 */
import { MESSAGE_REACTIONS, type MessageReaction } from "#contract/reactions.ts";
import type { LoadedMessage } from "./loaded-thread.ts";

/** A reaction travels as a reply that consists of one of the six emoji. */
export function messageReaction(message: LoadedMessage): MessageReaction | null {
  const [block] = message.blocks;
  if (message.role !== "user" || !message.replyToMessageId) return null;
  if (message.blocks.length !== 1 || block?.kind !== "text") return null;
  // The text must equal an emoji exactly: "👍 yes" stays an ordinary message.
  return MESSAGE_REACTIONS.find((reaction) => reaction === block.text) ?? null;
}

export interface ReactionProjection {
  visibleMessages: LoadedMessage[];
  /** By the message reacted to. */
  reactions: Map<string, Map<MessageReaction, number>>;
}

/** Counts reactions under their messages. One whose message isn't loaded stays a message. */
export function projectMessageReactions(messages: LoadedMessage[]): ReactionProjection {
  const found = messages.flatMap((message) => {
    const reaction = messageReaction(message);
    return reaction ? [{ message, reaction }] : [];
  });
  const reactions: ReactionProjection["reactions"] = new Map();
  // Without reactions the same array is handed back, so callers can compare by identity.
  if (found.length === 0) return { visibleMessages: messages, reactions };

  const reacting = new Set(found.map(({ message }) => message.id));
  const targets = new Set(messages.map(({ id }) => id));
  const counted = new Set<LoadedMessage>();
  for (const { message, reaction } of found) {
    const target = message.replyToMessageId ?? "";
    // A reaction to another reaction, or to itself, isn't counted: its target may leave the list,
    // and the count would vanish with it.
    if (!targets.has(target) || reacting.has(target)) continue;
    const counts = reactions.get(target) ?? new Map<MessageReaction, number>();
    reactions.set(target, counts.set(reaction, (counts.get(reaction) ?? 0) + 1));
    counted.add(message);
  }
  return { visibleMessages: messages.filter((message) => !counted.has(message)), reactions };
}

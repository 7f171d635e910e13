/**
 * Lists the message reactions as literals, from which the type and `MessageReactionSchema` derive.
 */
export const MESSAGE_REACTIONS = ["👍", "👎", "❤️", "😂", "🎉", "😮"] as const;
export type MessageReaction = (typeof MESSAGE_REACTIONS)[number];

import type { MessageBlock, MessageBlockOf } from "#contract/messages/blocks.ts";
import { type KindDrawn, knownKind } from "#shared/thread/known-kinds.ts";

/** Tells of work beside the conversation, and has a card of its own between the bubbles. */
export type SpecialMessageBlock = MessageBlockOf<KindDrawn<"between">>;

export const isSpecialMessageBlock = (block: MessageBlock): block is SpecialMessageBlock =>
  knownKind(block)?.drawn === "between";

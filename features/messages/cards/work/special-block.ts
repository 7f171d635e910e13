import type { MessageBlock, MessageBlockOf } from "#contract/messages/blocks.ts";

/** Tells of work beside the conversation, and has a card of its own between the bubbles. */
export type SpecialMessageBlock = MessageBlockOf<
  "subagent" | "child_bot" | "cloud_agent" | "background_task"
>;

export const isSpecialMessageBlock = (block: MessageBlock): block is SpecialMessageBlock =>
  block.kind === "subagent" ||
  block.kind === "child_bot" ||
  block.kind === "cloud_agent" ||
  block.kind === "background_task";

import type { MessageBlock } from "#contract/messages/blocks.ts";
import { isCenteredAgentEvent } from "#features/messages/presentation/segments.ts";
import { knownKind } from "#shared/thread/known-kinds.ts";
import { isSecretAskBlock } from "#shared/tools/asks.ts";

export interface MessageRowLayout {
  /** Of the column with the message. Without it the column is as wide as what it holds. */
  width?: "100%" | "90%" | undefined;
  maxWidth: "100%" | "90%";
  /** The message itself takes all of its column. */
  menuFullWidth: boolean;
}

/** In parts of the row: only the browser knows what its scrollbars leave of the window. */
export function messageRowLayout(blocks: readonly MessageBlock[]): MessageRowLayout {
  const isSecret = blocks.some(isSecretAskBlock);
  const isWide = blocks.some((block) => knownKind(block)?.width === "row");
  const menuFullWidth = isSecret || isWide;
  if (isSecret || isCenteredAgentEvent(blocks)) {
    return { width: "100%", maxWidth: "100%", menuFullWidth };
  }
  return { width: isWide ? "90%" : undefined, maxWidth: "90%", menuFullWidth };
}

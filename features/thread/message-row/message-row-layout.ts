import type { MessageBlock } from "#contract/messages/blocks.ts";
import { isCenteredAgentEvent } from "#features/messages/presentation/segments.ts";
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
  const isAppConnection = blocks.some(({ kind }) => kind === "app_connect");
  const menuFullWidth = isSecret || isAppConnection;
  if (isSecret || isCenteredAgentEvent(blocks)) {
    return { width: "100%", maxWidth: "100%", menuFullWidth };
  }
  return { width: isAppConnection ? "90%" : undefined, maxWidth: "90%", menuFullWidth };
}

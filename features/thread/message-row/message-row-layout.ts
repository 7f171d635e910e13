import type { MessageBlock } from "#contract/messages/blocks.ts";
import { isCenteredAgentEvent } from "#features/messages/presentation/segments.ts";
import { isSecretAskBlock } from "#shared/tools/asks.ts";
import type { MessageRowModel } from "../types.ts";

/** Beside the messages, on both sides together. */
const LIST_PADDING = 40;

export interface MessageRowLayout {
  /** Of the column with the message. Without them it is as wide as what it holds. */
  width?: "100%" | "90%" | undefined;
  maxWidth?: "100%" | "90%" | undefined;
  /** The message itself takes all of the width that it may have. */
  menuFullWidth: boolean;
  menuMaxWidth: number;
}

type LayoutRow = Pick<MessageRowModel, "activityBotId" | "inGroup" | "columnWidth">;

export function messageRowLayout(
  blocks: readonly MessageBlock[],
  { activityBotId, inGroup, columnWidth }: LayoutRow,
): MessageRowLayout {
  const isSecret = blocks.some(isSecretAskBlock);
  const isAppConnection = blocks.some(({ kind }) => kind === "app_connect");
  const isCentred = isSecret || isCenteredAgentEvent(blocks);
  const avatarSpace = !activityBotId ? 0 : inGroup ? 28 : 36;
  const listWidth = columnWidth - LIST_PADDING;
  const menuFullWidth = isSecret || isAppConnection;
  if (isCentred) {
    const menuMaxWidth = isSecret ? listWidth - avatarSpace : listWidth;
    return { width: "100%", maxWidth: "100%", menuFullWidth, menuMaxWidth };
  }
  const textWidth = 0.9 * listWidth;
  if (activityBotId) {
    // No wider than without the avatar: the text would break into other lines as the reply ends.
    return { menuFullWidth, menuMaxWidth: Math.min(listWidth - avatarSpace, textWidth) };
  }
  return {
    width: isAppConnection ? "90%" : undefined,
    maxWidth: "90%",
    menuFullWidth,
    menuMaxWidth: textWidth,
  };
}

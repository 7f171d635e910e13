import type { MessageBlock } from "#contract/messages/blocks.ts";
import type { AskApproval } from "#contract/messages/interactive-blocks.ts";
import type { StoredToolCallRef } from "#contract/messages/tool-refs.ts";
import { approvalFromTitle } from "./approval-titles.ts";
import { type AskBlock, isApprovalAskBlock } from "./asks.ts";
import { describeToolCall, type ToolApp, type ToolCallDisplay } from "./tool-calls.ts";

export const ALLOW_FOR_CHAT_LABEL = "Allow for this chat";

/** Whether allowing covers the action for the rest of the chat. */
export function askAllowsChat(block: AskBlock): boolean {
  if (block.approval) return block.approval.allowScope === "chat";
  return block.actions?.some(({ label }) => label === ALLOW_FOR_CHAT_LABEL) ?? false;
}

/** What is to be approved; of older messages this stands in their title alone. */
export function askApproval(block: MessageBlock): AskApproval | undefined {
  if (block.kind !== "ask" || !isApprovalAskBlock(block) || block.instructionUpdate) {
    return undefined;
  }
  return block.approval ?? approvalFromTitle(block.text);
}

export interface ApprovalToolDisplay {
  display: ToolCallDisplay;
  /** How many further actions the call makes. */
  more: number;
  /** Given when the friendly title hides which tool it is. */
  rawName?: string;
}

export function describeApprovalTool(
  tool: StoredToolCallRef,
  actionCount: number | undefined,
  apps: readonly ToolApp[],
): ApprovalToolDisplay {
  const display = describeToolCall(tool, apps);
  const listed = tool.actions?.length ?? 0;
  if (listed > 0) return { display, more: Math.max((actionCount ?? listed) - 1, 0) };
  const isFriendly =
    display.kind === "app_action" ||
    display.kind === "app" ||
    (display.kind === "mcp" && display.verb !== undefined);
  return { display, more: 0, ...(isFriendly && { rawName: tool.name }) };
}

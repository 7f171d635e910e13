import type { MessageBlock, MessageBlockOf } from "#contract/messages/blocks.ts";
import { messagingProviderLabel } from "#shared/roster/messaging-providers.ts";
import type { LoadedMessage } from "#shared/thread/loaded-thread.ts";

function channelMessageText(block: MessageBlockOf<"channel_message">): string {
  const provider = messagingProviderLabel(block.provider, block.transport);
  return `${block.fromLabel} (${provider}): ${block.text}`;
}

function writtenText(block: MessageBlock): string {
  if (block.kind === "channel_message") return channelMessageText(block);
  const isWritten = block.kind === "text" || block.kind === "progress" || block.kind === "ask";
  return isWritten ? block.text : "";
}

function joinLines(blocks: readonly MessageBlock[], text: (block: MessageBlock) => string) {
  return blocks.map(text).filter(Boolean).join("\n");
}

export function selectableMobileMessageText(message: Pick<LoadedMessage, "blocks">): string {
  return joinLines(message.blocks, writtenText);
}

export function copyableMobileMessageText(message: Pick<LoadedMessage, "blocks">): string {
  return selectableMobileMessageText(message).trim();
}

function childBotText({ status, name }: MessageBlockOf<"child_bot">): string {
  const state = { created: "Bot", archived: "Archived", deleted: "Deleted" }[status] ?? "Bot";
  return `${state} ${name ?? ""}`;
}

function stepsText({ steps }: MessageBlockOf<"steps">): string {
  return steps.map(({ label, count }) => (count > 1 ? `${label} ×${count}` : label)).join(", ");
}

function fileText({ name, size }: MessageBlockOf<"file">): string {
  return `[file: ${name || "attachment"}${size > 0 ? ` (${size} bytes)` : ""}]`;
}

function cloudAgentText({ title, status, prUrl }: MessageBlockOf<"cloud_agent">): string {
  return `${title}: ${status}${prUrl ? ` ${prUrl}` : ""}`;
}

function blockLine(block: MessageBlock): string {
  if (block.kind === "channel_message") return channelMessageText(block);
  if (block.kind === "cloud_agent") return cloudAgentText(block);
  if (block.kind === "subagent") {
    return `${block.name || "subagent"}: ${block.result || block.progress || block.task}`;
  }
  if (block.kind === "child_bot") return childBotText(block);
  if (block.kind === "chart") return `[chart: ${block.name || "chart"}]`;
  if (block.kind === "image") return `[image: ${block.name || "attachment"}]`;
  if (block.kind === "file") return fileText(block);
  if (block.kind === "steps") return stepsText(block);
  if ("text" in block) return block.text;
  return "state" in block ? String(block.state) : "";
}

/** All that a message says, one line for each block. "Copy" takes only what was written. */
export function blockText(message: Pick<LoadedMessage, "blocks">): string {
  return joinLines(message.blocks, blockLine);
}

/*
 * Turns the blocks of a message into plain text. Both ways in share `blockLine`, which words a
 * single block, and `joinLines`, which puts the results under each other. They differ in what they
 * let through: text for selecting and copying passes `writtenText` first, while `blockText` takes
 * each block that yields a line.
 */
import type { MessageBlock, MessageBlockOf } from "#contract/messages/blocks.ts";
import { messagingProviderLabel } from "#shared/roster/messaging-providers.ts";
import { knownKind } from "#shared/thread/known-kinds.ts";
import type { LoadedMessage } from "#shared/thread/loaded-thread.ts";

function channelMessageText(block: MessageBlockOf<"channel_message">): string {
  const provider = messagingProviderLabel(block.provider, block.transport);
  return `${block.fromLabel} (${provider}): ${block.text}`;
}

function writtenText(block: MessageBlock): string {
  // A kind that `knownKind` has no entry for counts as not written, so it is left out of a copy.
  return knownKind(block)?.isWritten ? blockLine(block) : "";
}

function joinLines(blocks: readonly MessageBlock[], text: (block: MessageBlock) => string) {
  // Blocks without text leave no blank line; one that holds only spaces does stay.
  return blocks.map(text).filter(Boolean).join("\n");
}

export function selectableMobileMessageText(message: Pick<LoadedMessage, "blocks">): string {
  return joinLines(message.blocks, writtenText);
}

export function copyableMobileMessageText(message: Pick<LoadedMessage, "blocks">): string {
  // Trims the ends of the whole text, not each line: " Look " alone gives "Look".
  return selectableMobileMessageText(message).trim();
}

function childBotText({ status, name }: MessageBlockOf<"child_bot">): string {
  // A status outside these three reads as "Bot".
  const state = { created: "Bot", archived: "Archived", deleted: "Deleted" }[status] ?? "Bot";
  return `${state} ${name ?? ""}`;
}

function stepsText({ steps }: MessageBlockOf<"steps">): string {
  // Search with count 3 and Read with count 1 give "Search ×3, Read".
  return steps.map(({ label, count }) => (count > 1 ? `${label} ×${count}` : label)).join(", ");
}

function fileText({ name, size }: MessageBlockOf<"file">): string {
  // An unnamed file of 12 bytes gives "[file: attachment (12 bytes)]"; a size of 0 is left out.
  return `[file: ${name || "attachment"}${size > 0 ? ` (${size} bytes)` : ""}]`;
}

function cloudAgentText({ title, status, prUrl }: MessageBlockOf<"cloud_agent">): string {
  return `${title}: ${status}${prUrl ? ` ${prUrl}` : ""}`;
}

function blockLine(block: MessageBlock): string {
  switch (block.kind) {
    case "channel_message":
      return channelMessageText(block);
    case "cloud_agent":
      return cloudAgentText(block);
    case "subagent":
      // The furthest stage that has text wins: the result, else the progress, else the task.
      return `${block.name || "subagent"}: ${block.result || block.progress || block.task}`;
    case "child_bot":
      return childBotText(block);
    case "chart":
      return `[chart: ${block.name || "chart"}]`;
    case "image":
      return `[image: ${block.name || "attachment"}]`;
    case "file":
      return fileText(block);
    case "steps":
      return stepsText(block);
    case "app_connect":
    case "ask":
    case "background_task":
    case "bot_message_received":
    case "bot_message_sent":
    case "call_request":
    case "card":
    case "choice":
    case "computer":
    case "connect":
    case "handoff":
    case "import_setup":
    case "mcp_approval":
    case "meta":
    case "progress":
    case "skill_draft":
    case "text":
    case "voice_call":
      break;
  }
  // Having the field is enough, even when it is empty: a computer block with state "Done" and text
  // "" gives no line. `state` counts only for blocks without a `text` field.
  if ("text" in block) return block.text;
  return "state" in block ? String(block.state) : "";
}

/** All that a message says, one line for each block. "Copy" takes only what was written. */
export function blockText(message: Pick<LoadedMessage, "blocks">): string {
  return joinLines(message.blocks, blockLine);
}

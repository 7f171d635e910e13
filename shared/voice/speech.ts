import type { MessageBlock, MessageBlockOf } from "#contract/messages/blocks.ts";

/** What a message says aloud, one line for each block. These words are English everywhere. */
export function speechFromBlocks(blocks: readonly MessageBlock[]): string {
  return blocks.map(spokenLine).filter(Boolean).join("\n");
}

const spokenAsWritten = new Set<MessageBlock["kind"]>([
  "text",
  "progress",
  "meta",
  "ask",
  "computer",
]);

function spokenLine(block: MessageBlock): string {
  if (block.kind === "subagent") return helperText(block);
  if (block.kind === "card") return block.lines.map(({ k, v }) => `${k}: ${v}`).join(". ");
  if (block.kind === "cloud_agent") {
    return `${block.title}: ${block.status}${block.prUrl ? ` ${block.prUrl}` : ""}`;
  }
  return "text" in block && spokenAsWritten.has(block.kind) ? block.text : "";
}

function helperText({ name, task, status, result }: MessageBlockOf<"subagent">): string {
  if (status === "running") return `${name} is working on ${task}`;
  if (status === "failed") return `${name} failed`;
  return result || `${name} finished`;
}

import type { MessageBlock, MessageBlockOf } from "#contract/messages/blocks.ts";

/** What a message says aloud, one line for each block. These words are English everywhere. */
export function speechFromBlocks(blocks: readonly MessageBlock[]): string {
  return blocks.map(spokenText).filter(Boolean).join("\n");
}

function spokenText(block: MessageBlock): string {
  switch (block.kind) {
    case "text":
    case "progress":
    case "meta":
    case "ask":
    case "computer":
      return block.text;
    case "cloud_agent":
      return `${block.title}: ${block.status}${block.prUrl ? ` ${block.prUrl}` : ""}`;
    case "subagent":
      return helperText(block);
    case "card":
      return block.lines.map(({ k, v }) => `${k}: ${v}`).join(". ");
    default:
      return "";
  }
}

function helperText({ name, task, status, result }: MessageBlockOf<"subagent">): string {
  if (status === "running") return `${name} is working on ${task}`;
  if (status === "failed") return `${name} failed`;
  return result || `${name} finished`;
}

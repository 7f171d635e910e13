import type { MessageBlock, MessageBlockOf } from "#contract/messages/blocks.ts";

/** What a message says aloud, one line for each block. These words are English everywhere. */
export function speechFromBlocks(blocks: readonly MessageBlock[]): string {
  return blocks.map(spokenLine).filter(Boolean).join("\n");
}

function spokenLine(block: MessageBlock): string {
  switch (block.kind) {
    case "ask":
    case "computer":
    case "meta":
    case "progress":
    case "text":
      return block.text;
    case "subagent":
      return helperText(block);
    case "card":
      return block.lines.map(({ k, v }) => `${k}: ${v}`).join(". ");
    case "cloud_agent":
      return `${block.title}: ${block.status}${block.prUrl ? ` ${block.prUrl}` : ""}`;
    case "app_connect":
    case "background_task":
    case "bot_message_received":
    case "bot_message_sent":
    case "call_request":
    case "channel_message":
    case "chart":
    case "child_bot":
    case "choice":
    case "connect":
    case "file":
    case "handoff":
    case "image":
    case "import_setup":
    case "mcp_approval":
    case "skill_draft":
    case "steps":
    case "voice_call":
      break;
  }
  return "";
}

function helperText({ name, task, status, result }: MessageBlockOf<"subagent">): string {
  if (status === "running") return `${name} is working on ${task}`;
  if (status === "failed") return `${name} failed`;
  return result || `${name} finished`;
}

import { blockText } from "#client/thread/message-text.ts";
import type { MessageBlock } from "#contract/messages/blocks.ts";
import type { Translate } from "#i18n/t.ts";
import { nameDiagrams } from "#shared/text/diagrams.ts";
import { plainTextFromMarkdown } from "#shared/text/plain-text.ts";
import type { LoadedMessage } from "#shared/thread/loaded-thread.ts";
import { choiceText } from "../presentation/choices.ts";
import { botStopText } from "../presentation/tool-display.ts";
import { askCardTexts } from "./ask/ask-card-text.tsx";

/** What a screen reader says of a new reply: its text, and the titles of its cards as they are shown. */
export const heardText = ({ blocks }: Pick<LoadedMessage, "blocks">, t: Translate): string =>
  blocks
    .map((block) => heardBlock(block, t))
    .filter(Boolean)
    .join("\n");

function heardBlock(block: MessageBlock, t: Translate): string {
  switch (block.kind) {
    case "file":
      return block.name || t("Attachment");
    case "image":
      return block.name || t("Photo");
    case "ask": {
      const isDone = block.instructionUpdate?.undoVersionId;
      return isDone ? t("Instructions updated") : askCardTexts(block, [], t).title;
    }
    case "choice":
      return choiceText(block);
    case "app_connect":
      return t("{name} connection", { name: block.name });
    case "mcp_approval":
      return t("Connect MCP server {name}", { name: block.name });
    case "cloud_agent":
      return block.title || t("Cloud agent");
    case "background_task":
      return block.title;
    case "child_bot": {
      const fate = { created: "", archived: t("archived"), deleted: t("deleted") }[block.status];
      return [block.name, fate].filter(Boolean).join(" ");
    }
    case "bot_message_received":
    case "bot_message_sent":
    case "call_request":
    case "card":
    case "channel_message":
    case "chart":
    case "computer":
    case "connect":
    case "handoff":
    case "import_setup":
    case "meta":
    case "progress":
    case "skill_draft":
    case "steps":
    case "subagent":
    case "text":
    case "voice_call":
      break;
  }
  const text = blockText({ blocks: [block] }).slice(0, longest);
  return plainTextFromMarkdown(botStopText(text, t) ?? nameDiagrams(text, t("Diagram")));
}

/** More than is ever said. */
const longest = 10_000;

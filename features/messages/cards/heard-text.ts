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
  const { kind } = block;
  if (kind === "file") return block.name || t("Attachment");
  if (kind === "image") return block.name || t("Photo");
  if (kind === "ask") {
    const isDone = block.instructionUpdate?.undoVersionId;
    return isDone ? t("Instructions updated") : askCardTexts(block, [], t).title;
  }
  if (kind === "choice") return choiceText(block);
  if (kind === "app_connect") return t("{name} connection", { name: block.name });
  if (kind === "mcp_approval") return t("Connect MCP server {name}", { name: block.name });
  if (kind === "cloud_agent") return block.title || t("Cloud agent");
  if (kind === "background_task") return block.title;
  if (kind === "child_bot") {
    const fate = { created: "", archived: t("archived"), deleted: t("deleted") }[block.status];
    return [block.name, fate].filter(Boolean).join(" ");
  }
  const text = blockText({ blocks: [block] }).slice(0, longest);
  return plainTextFromMarkdown(botStopText(text, t) ?? nameDiagrams(text, t("Diagram")));
}

/** More than is ever said. */
const longest = 10_000;

/*
 * Prepares a message's blocks for the shared preview function and hands it the translated words
 * for photos, attachments and messages. Only a bot's diagrams are named; a user's blocks pass
 * unchanged.
 */
import type { MessageBlock } from "#contract/messages/blocks.ts";
import { t as translate, type Translate } from "#i18n/t.ts";
import { nameDiagrams } from "#shared/text/diagrams.ts";
import type { LoadedMessage } from "#shared/thread/loaded-thread.ts";
import { previewMessageText as previewText } from "#shared/thread/replies.ts";

/** One line that stands for a message in a reply. */
export const previewMessageText = (
  { role, blocks }: Pick<LoadedMessage, "role" | "blocks">,
  t: Translate = translate,
): string =>
  previewText(
    { role, blocks: role === "bot" ? blocks.map((block) => withNamedDiagrams(block, t)) : blocks },
    { photo: t("Photo"), attachment: t("Attachment"), message: t("Message") },
  );

/**
 * Copies a text block instead of changing it, since the message still needs its source.
 */
const withNamedDiagrams = (block: MessageBlock, t: Translate): MessageBlock =>
  block.kind === "text" ? { ...block, text: nameDiagrams(block.text, t("Diagram")) } : block;

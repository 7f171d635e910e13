import { blockText } from "#client/thread/message-text.ts";
import { choiceText } from "#features/messages/presentation/choices.ts";
import type { LoadedMessage } from "#shared/thread/loaded-thread.ts";

const placeholder = /^\[(?:image|file|chart): .*\]$/;

/**
 * What is read aloud of a message: its text and what can be chosen from, without the lines that stand
 * for attachments.
 */
export const spokenText = (message: Pick<LoadedMessage, "blocks">): string =>
  message.blocks
    .map((block) => (block.kind === "choice" ? choiceText(block) : blockText({ blocks: [block] })))
    .flatMap((text) => text.split("\n"))
    .map((line) => line.trim())
    .filter((line) => line !== "" && !placeholder.test(line))
    .join("\n");

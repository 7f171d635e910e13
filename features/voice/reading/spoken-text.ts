import { blockText } from "#client/thread/message-text.ts";
import type { LoadedMessage } from "#shared/thread/loaded-thread.ts";

const placeholder = /^\[(?:image|file|chart): .*\]$/;

/** What is read aloud of a message: its text, without the lines that stand for attachments. */
export const spokenText = (message: Pick<LoadedMessage, "blocks">): string =>
  blockText(message)
    .split("\n")
    .map((line) => line.trim())
    .filter((line) => line !== "" && !placeholder.test(line))
    .join("\n");

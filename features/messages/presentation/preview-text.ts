import type { Translate } from "#i18n/t.ts";
import type { LoadedMessage } from "#shared/thread/loaded-thread.ts";
import { previewMessageText as previewText } from "#shared/thread/replies.ts";

/** One line that stands for a message in a reply. */
export const previewMessageText = (
  message: Pick<LoadedMessage, "role" | "blocks">,
  t: Translate,
): string =>
  previewText(message, {
    photo: t("Photo"),
    attachment: t("Attachment"),
    message: t("Message"),
  });

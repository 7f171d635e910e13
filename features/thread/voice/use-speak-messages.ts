/*
 * Gives a message's menu its handler for reading aloud, and loads the reading code only on the
 * first press.
 */
import { showFailure } from "#client/errors/show-failure.ts";
import { selectedSpaceId } from "#client/session/space.ts";
import { useI18n } from "#i18n/t.ts";
import { allowSpeech } from "#platform/media/speech-permission.ts";
import type { LoadedMessage } from "#shared/thread/loaded-thread.ts";
import type { SpokenThread } from "./speak-messages.ts";

const speakMessages = async (first: LoadedMessage, thread: SpokenThread) =>
  (await import("./speak-messages.ts")).speakMessages(first, thread);

/** For a message's menu: reads it aloud, and every later one of a bot. */
export function useSpeakMessages(thread: Omit<SpokenThread, "spaceId">) {
  const { t } = useI18n();
  return (first: LoadedMessage): void => {
    // Runs before the import is awaited, while the press is still being handled.
    allowSpeech();
    // This also catches a failed import, which speakMessages itself can't report.
    speakMessages(first, { ...thread, spaceId: selectedSpaceId() }).catch((failure: unknown) =>
      showFailure(t("Could not speak"), failure),
    );
  };
}

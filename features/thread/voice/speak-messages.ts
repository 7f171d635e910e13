/*
 * Turns a chosen message and the ones shown after it into a queue for the reader, and tells the
 * person when nothing could be spoken. The thread supplies what a message may lack: its bot, and
 * that bot's name and colour.
 */
import { router } from "expo-router";
import { showFailure } from "#client/errors/show-failure.ts";
import type { GroupMember } from "#contract/bots/member.ts";
import { speakQueue, type SpeechQueueItem } from "#features/voice/reading/reader.ts";
import { spokenText } from "#features/voice/reading/spoken-text.ts";
import { t } from "#i18n/t.ts";
import { showAlert } from "#platform/controls/alert.tsx";
import type { LoadedMessage } from "#shared/thread/loaded-thread.ts";
import { speakable } from "#shared/voice/speakable.ts";
import { speakerName } from "../rows/speaker-name.ts";

export interface SpokenThread {
  spaceId: string | null;
  visibleMessages: readonly LoadedMessage[];
  botId: string | undefined;
  members: GroupMember[] | undefined;
  displayName: string;
  mentionBots: readonly { id: string; name: string; color: string }[];
}

/** Reads the message aloud, and every later one of a bot. Never fails. */
export async function speakMessages(first: LoadedMessage, thread: SpokenThread): Promise<void> {
  const items = speechItems(first, thread);
  try {
    // An empty queue ends quietly, since there was nothing to read. Only a false answer from
    // speakQueue leads to the hint about a voice provider; a thrown error goes to showFailure.
    if (items.length === 0 || (await speakQueue(items))) return;
    showAlert(t("Could not speak"), t("Add a voice provider in Voice settings."), [
      { text: t("Cancel"), style: "cancel" },
      { text: t("Open Voice"), onPress: () => router.navigate("/voice") },
    ]);
  } catch (failure) {
    showFailure(t("Could not speak"), failure);
  }
}

function speechItems(first: LoadedMessage, thread: SpokenThread): SpeechQueueItem[] {
  const { spaceId, visibleMessages, members, mentionBots } = thread;
  const start = visibleMessages.findIndex(({ id }) => id === first.id);
  // With a, b and c visible, starting at b queues b and c. A message that is no longer among the
  // visible ones is read alone.
  return (start < 0 ? [first] : visibleMessages.slice(start)).flatMap((message) => {
    const text = message.role === "bot" ? spokenText(message) : "";
    // A message of emoji alone would end the queue, as if there were no voice.
    if (speakable(text) === "") return [];
    // The message's own bot comes first, then the thread's, then the first member. If none is
    // known, botId is left out of the item.
    const botId = message.botId ?? thread.botId ?? members?.[0]?.botId ?? "";
    const name = speakerName(thread, botId, t);
    const bot =
      mentionBots.find(({ id }) => id === botId) ?? members?.find((each) => each.botId === botId);
    const speaker = { name, color: bot?.color };
    return { text, spaceId, ...(botId && { botId }), messageId: message.id, speaker };
  });
}

import { useEffect, useRef } from "react";
import { heardText } from "#features/messages/cards/heard-text.ts";
import { isCenteredAgentEvent } from "#features/messages/presentation/segments.ts";
import { getSnapshot } from "#features/voice/call/call-store.ts";
import { groupVoiceChats, isCallMarker } from "#features/voice/voice-chats.ts";
import { useI18n } from "#i18n/t.ts";
import { announce } from "#platform/input/announce.ts";
import { isDurableMessage } from "#shared/thread/live-messages.ts";
import type { LoadedMessage } from "#shared/thread/loaded-thread.ts";
import { speakerName } from "../rows/speaker-name.ts";
import type { ThreadContent } from "./use-thread-content.ts";
import type { ThreadPlace } from "./use-thread-place.ts";

/** Whoever comes back after a day reads the rest. */
const MOST_AT_ONCE = 3;

/** A screen reader hears each new reply once, when it is finished. */
export function useReplyAnnouncements(
  { botId, focused, foreground }: ThreadPlace,
  { history, transcript, title: displayName, roster }: ThreadContent,
): void {
  const { t } = useI18n();
  const lastId = useRef<string>(undefined);
  const { snap, showingSaved, pinnedWindow } = history;
  const isAtLiveEnd = !showingSaved && !pinnedWindow;

  useEffect(() => {
    if (!focused || !foreground) return;
    const { visibleMessages } = transcript.reactionView;
    const { markerOf } = transcript.peerTranscript; // these show when the reader unfolds them
    const isNews = (message: LoadedMessage) =>
      isDurableMessage(message) && !markerOf.has(message.id) && !isCallMarker(message);
    const known = lastId.current;
    lastId.current = isAtLiveEnd ? visibleMessages.findLast(isNews)?.id : undefined;
    if (!lastId.current || lastId.current === known) return;
    // A running call speaks its own replies, and would take a screen reader's voice for the person's.
    const isOnCall = getSnapshot()?.botId === botId;
    // After the frame that shows the finished reply, which has enough to draw.
    setTimeout(() => {
      const spoken = new Set(isOnCall ? callMessages(visibleMessages) : []);
      for (const message of repliesSince(visibleMessages.filter(isNews), known)) {
        if (spoken.has(message)) continue;
        const thread = { botId, displayName, members: snap?.members, ...roster };
        const name = speakerName(thread, message.botId, t);
        announce(`${name}: ${heardText(message, t) || t("Message")}`);
      }
    });
  });
}

const callMessages = (messages: readonly LoadedMessage[]) =>
  groupVoiceChats(messages).flatMap((item) => (item.kind === "voiceChat" ? item.messages : []));

/**
 * Without what bots tell each other, whose row says no more than that they did. Nothing when that
 * message isn't there: the thread was opened or emptied.
 */
export function repliesSince(
  messages: readonly LoadedMessage[],
  id: string | undefined,
): LoadedMessage[] {
  const last = messages.findLastIndex((message) => message.id === id);
  if (last === -1) return [];
  return messages
    .slice(last + 1)
    .filter(({ role, blocks }) => role === "bot" && !isCenteredAgentEvent(blocks))
    .slice(-MOST_AT_ONCE);
}

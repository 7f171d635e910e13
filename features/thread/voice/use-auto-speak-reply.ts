import { useEffect, useRef } from "react";
import { selectedSpaceId } from "#client/session/space.ts";
import type { SpeechQueueItem } from "#features/voice/reading/reader.ts";
import type { LoadedThread } from "#shared/thread/loaded-thread.ts";
import { nextAutoSpeakAction } from "./auto-speak.ts";

export interface AutoSpeakOptions {
  /** None in a group. */
  currentBot: { id: string; name: string; color: string } | undefined;
  autoSpeak: boolean;
  /** The screen has the focus, and the app is in the foreground. */
  focused: boolean;
  snap: LoadedThread | null;
  showingSaved: boolean;
}

async function speak({ text, ...options }: SpeechQueueItem) {
  const { speakText } = await import("#features/voice/reading/reader.ts");
  await speakText(text, options);
}

/** Reads each finished reply aloud, once. One that came while the chat was covered waits for it. */
export function useAutoSpeakReply(options: AutoSpeakOptions): void {
  const { currentBot, autoSpeak, focused, snap, showingSaved } = options;
  const spoken = useRef<{ botId: string; messageId: string | null }>(undefined);
  useEffect(() => {
    if (!currentBot || !snap) return;
    const { id: botId, name, color } = currentBot;
    const next = nextAutoSpeakAction({
      botId,
      autoSpeak,
      focused,
      snapshotReady: snap.botId === botId && !showingSaved,
      lastSpokenBotId: spoken.current?.botId ?? null,
      lastSpokenMessageId: spoken.current?.messageId ?? null,
      runStatus: snap.run?.status,
      messages: snap.messages,
    });
    if (next.action === "wait") return;
    spoken.current = { botId, messageId: next.messageId };
    if (next.action === "seed") return;
    const speaker = { name, color };
    speak({ text: next.text, spaceId: selectedSpaceId(), botId, speaker }).catch(() => {}); // nobody asked for it just now
  }, [currentBot, autoSpeak, focused, snap, showingSaved]);
}

import { useEffect, useEffectEvent, useState } from "react";
import { rpc } from "#client/api/rpc.ts";
import { useCallBotId } from "#features/voice/call/call-store.ts";
import { allowSpeech } from "#platform/media/speech-permission.ts";
import { later } from "#ui/frame/later.tsx";
import { useLoad } from "#ui/hooks/use-load.ts";
import type { ShownThread } from "../history/types.ts";
import type { SpokenThread } from "./speak-messages.ts";
import { type AutoSpeakOptions, useAutoSpeakReply } from "./use-auto-speak-reply.ts";
import { useSpeakMessages } from "./use-speak-messages.ts";
import { type ThreadVoiceCallOptions, useThreadVoiceCall } from "./use-thread-voice-call.ts";

const STATUS_POLL_MS = 15_000;

export const PlatformVoiceCall = later(
  async () => (await import("#features/voice/realtime/platform-voice-call.tsx")).PlatformVoiceCall,
);

/** What voice has to know of the screen's place. */
interface VoicePlace extends Pick<ThreadVoiceCallOptions, "botId" | "readOnly" | "focused"> {
  inGroup: boolean;
  foreground: boolean;
}

/** What voice has to know of what the screen shows. */
interface VoiceContent {
  account: { managed: boolean };
  history: Pick<ShownThread, "snap" | "showingSaved" | "isDeleted">;
  roster: Pick<SpokenThread, "mentionBots"> & Pick<ThreadVoiceCallOptions, "mentionBotsRef">;
  transcript: { reactionView: Pick<SpokenThread, "visibleMessages"> };
  currentBot: (AutoSpeakOptions["currentBot"] & { autoSpeak?: boolean | undefined }) | undefined;
  titleBot: ThreadVoiceCallOptions["look"];
  title: string;
}

/** Reading aloud and calls, for the thread screen. Their code comes when they are first used. */
export function useThreadVoice(place: VoicePlace, content: VoiceContent) {
  const { botId, inGroup, readOnly, focused, foreground } = place;
  const { account, history, roster, transcript, currentBot, title: displayName } = content;
  const [platformCallBot, setPlatformCallBot] = useState<string>();
  const callBotId = useCallBotId();
  const { isDeleted } = history; // by another device, perhaps during a call
  const isPlatformCallOpen = botId !== undefined && botId === platformCallBot && !isDeleted;
  const inCall = isPlatformCallOpen || (botId !== undefined && botId === callBotId);
  const voiceStatus = useManagedVoiceStatus(account.managed, foreground);
  function openPlatformCall() {
    allowSpeech();
    setPlatformCallBot(botId);
  }

  // Loaded ahead, so that the call's own screen can say when the server is away.
  const offersRealtime = voiceStatus?.realtime === true;
  useEffect(() => {
    if (offersRealtime) PlatformVoiceCall.preload().catch(() => {});
  }, [offersRealtime]);

  useAutoSpeakReply({
    currentBot: inGroup || readOnly ? undefined : currentBot,
    // A call speaks its replies itself, and any other reading would cut it off.
    autoSpeak: currentBot?.autoSpeak === true && !account.managed && callBotId === undefined,
    focused: focused && foreground,
    snap: history.snap,
    showingSaved: history.showingSaved,
  });
  const { startVoiceCall, isCalling, openBotChat } = useThreadVoiceCall({
    botId,
    readOnly,
    focused,
    displayName,
    look: content.titleBot,
    mentionBotsRef: roster.mentionBotsRef,
    onPlatformCall: openPlatformCall,
  });

  const speak = useSpeakMessages({
    visibleMessages: transcript.reactionView.visibleMessages,
    botId,
    members: history.snap?.members,
    displayName,
    mentionBots: roster.mentionBots,
  });

  return {
    inCall,
    voiceStatus,
    /** A call, with whichever bot, would take what is read aloud for the person's words. */
    canSpeak: !isPlatformCallOpen && callBotId === undefined,
    speak,
    startVoiceCall,
    isCalling,
    openBotChat,
    /** For the header's button, where the deployment offers realtime calls. */
    openPlatformCall:
      offersRealtime && botId && !readOnly && !isDeleted ? openPlatformCall : undefined,
    isPlatformCallOpen,
    closePlatformCall: () => setPlatformCallBot(undefined),
  };
}

export type ThreadVoice = ReturnType<typeof useThreadVoice>;

/** Until the server says. Dictation is usual, and its button would narrow the field later. */
const unknownStatus = { managed: true, realtime: false, transcription: true };

/** An administrator may switch calls and dictation on or off at any time. */
function useManagedVoiceStatus(managed: boolean, foreground: boolean) {
  const status = useLoad(
    async (signal) => ({ ...(await rpc("voice/status", {}, { signal })), managed: true }),
    { enabled: managed, when: "foreground", remember: "voice status" },
  );
  const reload = useEffectEvent(status.reload);
  useEffect(() => {
    if (!managed || !foreground) return undefined;
    const timer = setInterval(() => void reload(), STATUS_POLL_MS);
    return () => clearInterval(timer);
  }, [managed, foreground]);
  return managed ? (status.data ?? unknownStatus) : undefined;
}

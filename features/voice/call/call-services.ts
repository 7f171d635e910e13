import { captureApiRequestContext } from "#client/api/request-context.ts";
import { rpc } from "#client/api/rpc.ts";
import { platformAudioBusy } from "#client/audio/audio-owner.ts";
import { selectedSpaceId } from "#client/session/space.ts";
import { getActiveUiLocale, t } from "#i18n/t.ts";
import { speakable } from "#shared/voice/speakable.ts";
import { speechLocaleTag } from "#shared/voice/speech-locale.ts";
import { speakQueue, type SpeechQueueItem, stopSpeaking } from "../reading/reader.ts";
import {
  type CallCue,
  playCallCue,
  preloadWaitSound,
  releaseWaitSound,
  startWaitSound,
  stopWaitSound,
} from "../sounds/call-sounds.ts";
import { getSnapshot } from "./call-store.ts";
import { type Clip, recordClip, transcribeClip } from "./clips.ts";
import { available, type HearingCallbacks, listen } from "./recognizer.ts";
import { type ReplyListener, watchReplies } from "./reply-watch.ts";

/** All that a call does to the device and the server. */
export interface CallServices {
  /** False when the recognizer can't be used. Else the turn goes on through the callbacks. */
  dictate(callbacks: Required<HearingCallbacks>, signal: AbortSignal): Promise<boolean>;
  record(signal: AbortSignal): Promise<Clip | null>;
  transcribe(botId: string, clip: Clip, signal: AbortSignal): Promise<string>;
  /** Resolves with the id of the run, once the server has accepted the message. */
  send(botId: string, text: string, clientNonce: string): Promise<string | null | undefined>;
  endCall(botId: string, callId: string): Promise<unknown>;
  /** Resolves when the text has been spoken to its end, or was stopped. */
  speak(botId: string, text: string): Promise<void>;
  stopSpeaking(): void;
  cue(cue: CallCue): Promise<void>;
  waitSound(action: keyof typeof waitSoundActions): void;
  watch(botId: string, callId: string, listener: ReplyListener): () => void;
}

const waitSoundActions = {
  start: () => void startWaitSound().catch(() => {}),
  preload: () => void preloadWaitSound().catch(() => {}),
  stop: stopWaitSound,
  release: releaseWaitSound,
};

/** For a call that starts now. It stays in this space, wherever the person goes meanwhile. */
export function defaultCallServices(): CallServices {
  const spaceId = selectedSpaceId();
  const inSpace = async () => ({ requestContext: await captureApiRequestContext(spaceId) });
  return {
    dictate: dictateTurn,
    record: recordClip,
    transcribe: (botId, clip, signal) => transcribeClip({ botId, spaceId }, clip, signal),
    send: async (botId, text, clientNonce) =>
      (await rpc("threads/send", { botId, clientNonce, text }, await inSpace())).runId,
    endCall: async (botId, callId) => rpc("threads/endCall", { botId, callId }, await inSpace()),
    speak: (botId, text) => speakReply({ botId, spaceId, text }),
    stopSpeaking,
    cue: playCallCue,
    waitSound: (action) => waitSoundActions[action](),
    watch: (botId, callId, listener) => watchReplies({ botId, spaceId }, callId, listener),
  };
}

async function dictateTurn(callbacks: HearingCallbacks, signal: AbortSignal) {
  if (signal.aborted || platformAudioBusy() || !(await available())) return false;
  // Even an aborted `listen` would stop the listening of the turn that has replaced this one.
  if (signal.aborted) return false;
  await listen({ ...callbacks, signal, lang: speechLocaleTag(getActiveUiLocale()) });
  return true;
}

async function speakReply(reply: SpeechQueueItem) {
  if (speakable(reply.text) === "") return;
  const { botName: name = "", botColor: color } = getSnapshot() ?? {};
  // Unlike `speakText`, a queue doesn't answer false for speech that was stopped or replaced.
  const hasVoice = await speakQueue([{ ...reply, speaker: { name, color } }]);
  if (!hasVoice) throw new Error(t("Add a voice provider in Voice settings."));
}

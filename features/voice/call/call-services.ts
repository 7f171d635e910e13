import { captureApiRequestContext } from "#client/api/request-context.ts";
import { rpc, type RpcOptions } from "#client/api/rpc.ts";
import { platformAudioBusy } from "#client/audio/audio-owner.ts";
import { selectedSpaceId } from "#client/session/space.ts";
import { getActiveUiLocale, subscribeI18n, t } from "#i18n/t.ts";
import { abortableDelay } from "#shared/net/cancellation.ts";
import { isServerUnreachable } from "#shared/net/failures.ts";
import { speakable } from "#shared/voice/speakable.ts";
import { speechLocaleTag } from "#shared/voice/speech-locale.ts";
import type { Speaker } from "../reading/playback-store.ts";
import { speakQueue, type SpeechQueueItem, stopSpeaking } from "../reading/reader.ts";
import {
  type CallCue,
  playCallCue,
  preloadWaitSound,
  releaseWaitSound,
  startWaitSound,
  stopWaitSound,
} from "../sounds/call-sounds.ts";
import { type Clip, recordClip, transcribeClip } from "./clips.ts";
import { available, type HearingCallbacks, listen } from "./recognizer.ts";
import { type ReplyListener, watchReplies, type WatchOptions } from "./reply-watch.ts";

/** All that a call does to the device and the server. */
export interface CallServices {
  /** False when the recognizer can't be used. Else the turn goes on through the callbacks. */
  dictate(callbacks: Required<HearingCallbacks>, signal: AbortSignal): Promise<boolean>;
  /** The signal drops the clip. Hanging up ends it early, and what was said is kept. */
  record(signal: AbortSignal, hangUp?: AbortSignal): Promise<Clip | null>;
  transcribe(clip: Clip, signal: AbortSignal, botId: string, hangUp?: AbortSignal): Promise<string>;
  /**
   * Resolves with the id of the run, once the server has accepted the message. It is sent also after
   * the call's end, but then nobody is asked for a consent any more.
   */
  send(
    botId: string,
    text: string,
    clientNonce: string,
    callEnd?: AbortSignal,
  ): Promise<string | null | undefined>;
  endCall(botId: string, callId: string): Promise<unknown>;
  /** Resolves when the text has been spoken to its end, or was stopped. */
  speak(botId: string, text: string, speaker?: Speaker): Promise<void>;
  stopSpeaking(): void;
  cue(cue: CallCue): Promise<void>;
  waitSound(action: keyof typeof waitSoundActions): void;
  watch(
    botId: string,
    onReply: ReplyListener["onReply"],
    onEnd: ReplyListener["onEnd"],
    options?: WatchOptions,
  ): () => void;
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
    transcribe: (clip, signal, botId, hangUp) =>
      transcribeClip(clip, signal, { botId, spaceId, hangUp }),
    send: async (botId, text, clientNonce, callEnd) =>
      sendHeard(
        { botId, text, clientNonce },
        { ...(await inSpace()), ...(callEnd && { questionSignal: callEnd }) },
      ),
    endCall: async (botId, callId) => rpc("threads/endCall", { botId, callId }, await inSpace()),
    speak: (botId, text, speaker) => speakReply({ botId, spaceId, text, speaker }),
    stopSpeaking,
    cue: playCallCue,
    waitSound: (action) => waitSoundActions[action](),
    watch: (botId, onReply, onEnd, options) =>
      watchReplies(botId, onReply, onEnd, { ...options, spaceId }),
  };
}

const SEND_ATTEMPTS = 3;
const SEND_PAUSE_MS = 1000;

/** What was said can't be typed again. Its nonce keeps the server from taking it twice. */
async function sendHeard(
  turn: { botId: string; text: string; clientNonce: string },
  options: RpcOptions,
) {
  for (let attempt = 1; ; attempt += 1) {
    try {
      return (await rpc("threads/send", turn, options)).runId;
    } catch (failure) {
      if (attempt === SEND_ATTEMPTS || !isServerUnreachable(failure)) throw failure;
    }
    await abortableDelay(SEND_PAUSE_MS);
  }
}

async function dictateTurn(callbacks: Required<HearingCallbacks>, signal: AbortSignal) {
  if (signal.aborted || platformAudioBusy() || !(await available())) return false;
  // Even an aborted `listen` would stop the listening of the turn that has replaced this one.
  if (signal.aborted) return false;
  // The recognizer keeps the language that it began with: the next turn has the new one.
  signal.addEventListener(
    "abort",
    subscribeI18n(() => callbacks.onGiveUp("idle")),
  );
  await listen({ ...callbacks, signal, lang: speechLocaleTag(getActiveUiLocale()) });
  return true;
}

async function speakReply(reply: SpeechQueueItem) {
  if (speakable(reply.text) === "") return;
  // Unlike `speakText`, a queue doesn't answer false for speech that was stopped or replaced.
  const hasVoice = await speakQueue([reply]);
  if (!hasVoice) throw new Error(t("Add a voice provider in Voice settings."));
}

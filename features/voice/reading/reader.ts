import { captureApiRequestContext } from "#client/api/request-context.ts";
import { rpc } from "#client/api/rpc.ts";
import { platformAudioBusy, registerAudioStopper } from "#client/audio/audio-owner.ts";
import type { SettingsScope } from "#contract/primitives.ts";
import { isOnOrUnreadable, loadDeviceVoiceEnabled } from "../preferences.ts";
import { onSessionEnd } from "../session-end.ts";
import { deviceSilence, speakOnDevice } from "./device-reading.ts";
import { clipsSettled, HostedSession, playMpeg, renderUtterance } from "./hosted-reading.ts";
import {
  getVoicePlaybackState,
  IDLE_PLAYBACK,
  setPlayback,
  type Speaker,
} from "./playback-store.ts";

export interface SpeechQueueItem {
  text: string;
  /** Of the chat or the settings that the text is from. The person may select another meanwhile. */
  spaceId: string | null;
  botId?: string;
  messageId?: string;
  /** Of a hosted voice. Without it, the server chooses. */
  voiceId?: string;
  /** Whose voice settings the server applies. */
  scope?: SettingsScope;
  speaker?: Speaker;
}

/** The app has one reader: each request aborts the one before, which then ends without a word. */
let reading: AbortController | undefined;
let hosted: HostedSession | undefined;
let playsInBackground = false;

registerAudioStopper(async () => {
  stopVoicePlayback();
  await clipsSettled();
  await deviceSilence();
});

/**
 * False when there is no voice or nothing to say, and also when the reading was stopped, unless a
 * hosted voice had begun. Who needs to tell these apart uses `speakQueue`.
 */
export const speakText = (text: string, options: Omit<SpeechQueueItem, "text">) =>
  beginSpeech(false, (signal) => speakPrepared({ ...options, text }, signal));

/** False only when the first item could not be read: a queue that was stopped gives true. */
export const speakQueue = (items: readonly SpeechQueueItem[]) =>
  beginSpeech(true, async (signal) => {
    let spoken = 0;
    for (const item of items) {
      if (!isCurrent(signal) || !(await speakPrepared(item, signal))) break;
      spoken += 1;
    }
    return spoken > 0 || !isCurrent(signal);
  });

export function stopVoicePlayback(): void {
  reading?.abort();
  reading = undefined;
  hosted = undefined;
  setPlayback(IDLE_PLAYBACK);
}

export const stopSpeaking = stopVoicePlayback;

export function pauseVoicePlayback(): void {
  if (!hosted) return;
  hosted.pause();
  setPlayback({ ...getVoicePlaybackState(), status: "paused" });
}

export function resumeVoicePlayback(): void {
  if (!hosted) return;
  hosted.resume();
  setPlayback({ ...getVoicePlaybackState(), status: "playing" });
}

/** Holds for the clips that start from now on. */
export function setVoiceBackgroundPlayback(isOn: boolean): void {
  playsInBackground = isOn;
}

const isCurrent = (signal: AbortSignal) => !signal.aborted && !platformAudioBusy();

async function beginSpeech(whenStopped: boolean, read: (signal: AbortSignal) => Promise<boolean>) {
  stopVoicePlayback();
  reading = new AbortController();
  const { signal } = reading;
  onSessionEnd(signal, stopVoicePlayback);
  try {
    return await read(signal);
  } catch (error) {
    if (isCurrent(signal)) throw error;
    return whenStopped;
  } finally {
    if (!signal.aborted) stopVoicePlayback();
  }
}

async function speakPrepared(item: SpeechQueueItem, signal: AbortSignal): Promise<boolean> {
  if (!isCurrent(signal)) return false;
  const { botId, messageId } = item;
  const speaker = botId ? item.speaker : undefined;
  hosted = undefined;
  setPlayback({ status: "playing", botId, messageId, canPause: false, speaker });
  const isOnDevice = await isOnOrUnreadable(loadDeviceVoiceEnabled);
  if (!isCurrent(signal)) return false;
  if (!isOnDevice) return speakHosted(item, signal);
  return (await speakOnDevice(item.text, botId, signal)) && isCurrent(signal);
}

async function speakHosted(item: SpeechQueueItem, signal: AbortSignal) {
  const { text, voiceId, botId, scope, spaceId } = item;
  const voice = { voiceId, botId, scope };
  const requestContext = await captureApiRequestContext(spaceId);
  const prepared = await rpc("voice/prepare", { text, ...voice }, { requestContext, signal });
  if (!prepared.ready || !isCurrent(signal)) return false;
  const session = new HostedSession(signal);
  hosted = session;
  setPlayback({ ...getVoicePlaybackState(), canPause: true });
  try {
    // One clip at a time: the first sounds after one render, and memory never holds more than one.
    for (const utterance of prepared.utterances) {
      if (session.isStopped) break;
      const clip = await renderUtterance({ text: utterance, ...voice }, requestContext, signal);
      await playMpeg(clip, session, playsInBackground);
    }
  } catch (error) {
    if (!session.isStopped) throw error;
  }
  return true;
}

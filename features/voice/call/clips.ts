import { type ApiRequestContext, captureApiRequestContext } from "#client/api/request-context.ts";
import { holdMobileAudio, platformAudioBusy } from "#client/audio/audio-owner.ts";
import { t } from "#i18n/t.ts";
import { setAudioMode } from "#platform/media/audio-mode.ts";
import { microphone, type Recorder } from "#platform/media/microphone.ts";
import { asRecord } from "#shared/net/as-record.ts";
import { abortableDelay, requestDeadline, withAbort } from "#shared/net/cancellation.ts";
import { VOICE_RESPONSE_TIMEOUT_MS } from "#shared/voice/voice-responses.ts";
import { ensureVoiceConsent } from "../voice-consent.ts";
import { postVoice, voiceRefusal } from "../voice-request.ts";

const POLL_MS = 200;
const SPEECH_LEVEL_DB = -35;
const END_SILENCE_MS = 1200;
const MAX_CLIP_MS = 30_000;

export interface Clip {
  base64: string;
  mimeType: string;
}

const recordings = new Set<Promise<unknown>>();

/** Resolves when no recorder is left. */
export const recordingsSettled = () => Promise.allSettled(recordings);

/** Records until the person has spoken and fallen silent. Null when they said nothing. */
export function recordClip(signal: AbortSignal): Promise<Clip | null> {
  const releaseAudio = holdMobileAudio();
  // A recording that was just cancelled may still have the microphone, and resets the audio mode.
  const recording = recordingsSettled().then(() => recordClipOwned(signal));
  recordings.add(recording);
  return recording.finally(() => {
    recordings.delete(recording);
    releaseAudio();
  });
}

async function recordClipOwned(signal: AbortSignal): Promise<Clip | null> {
  const isOver = () => signal.aborted || platformAudioBusy();
  if (isOver()) return null;
  const isAllowed = await microphone.requestPermission();
  if (isOver()) return null;
  if (!isAllowed) throw new Error(t("Allow microphone access to call a bot."));
  try {
    await setAudioMode({ allowsRecording: true });
    return isOver() ? null : await recordSpeech(signal, isOver);
  } finally {
    await setAudioMode({ allowsRecording: false }).catch(() => {});
  }
}

async function recordSpeech(signal: AbortSignal, isOver: () => boolean): Promise<Clip | null> {
  const recorder = microphone.newRecorder("clip");
  const hearing = (async () => {
    await recorder.prepare();
    if (isOver()) return false;
    recorder.record();
    return hearsSpeech(recorder, signal);
  })();
  await hearing.catch(() => {}); // thrown below, once the microphone is closed
  const recording = await recorder.stop();
  try {
    if (!(await hearing) || !recording || signal.aborted) return null;
    return { base64: await recording.readBase64(), mimeType: recording.mimeType };
  } finally {
    recording?.remove();
  }
}

async function hearsSpeech(recorder: Recorder, signal: AbortSignal): Promise<boolean> {
  let hasSpoken = false;
  let silence = 0;
  for (let elapsed = 0; elapsed < MAX_CLIP_MS && silence < END_SILENCE_MS; elapsed += POLL_MS) {
    await abortableDelay(POLL_MS, signal);
    if (signal.aborted) break;
    // Where the device measures no level, everything counts as speech.
    const isSpeech = (recorder.level() ?? 0) > SPEECH_LEVEL_DB;
    hasSpoken ||= isSpeech;
    silence = hasSpoken && !isSpeech ? silence + POLL_MS : 0;
  }
  return hasSpoken;
}

interface TranscriptionOptions {
  botId?: string;
  spaceId?: string | null;
}

export async function transcribeClip(
  clip: Clip,
  signal: AbortSignal,
  { botId, spaceId }: TranscriptionOptions = {},
): Promise<string> {
  const context = await captureApiRequestContext(spaceId);
  await ensureVoiceConsent(botId, context, signal);
  const timedOut = t("Request timed out");
  const deadline = requestDeadline(VOICE_RESPONSE_TIMEOUT_MS, timedOut, signal);
  const transcript = requestTranscript(clip, context, deadline.signal);
  return withAbort(transcript, deadline.signal, timedOut).finally(deadline.dispose);
}

async function requestTranscript(clip: Clip, context: ApiRequestContext, signal: AbortSignal) {
  const request = { audioBase64: clip.base64, mimeType: clip.mimeType };
  const response = await postVoice("transcribe", request, context, signal);
  const body = asRecord(await response.json().catch(() => undefined));
  if (!response.ok) throw voiceRefusal(body, t("Could not transcribe that."));
  return typeof body["text"] === "string" ? body["text"] : "";
}

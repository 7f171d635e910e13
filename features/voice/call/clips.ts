import { type ApiRequestContext, captureApiRequestContext } from "#client/api/request-context.ts";
import { holdMobileAudio, platformAudioBusy } from "#client/audio/audio-owner.ts";
import { voiceAccountErrorText } from "#client/errors/error-text.ts";
import { t } from "#i18n/t.ts";
import { setAudioMode } from "#platform/media/audio-mode.ts";
import { microphone, type Recorder } from "#platform/media/microphone.ts";
import { asRecord } from "#shared/net/as-record.ts";
import { abortableDelay, anySignal, requestDeadline, withAbort } from "#shared/net/cancellation.ts";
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

/**
 * Records until the person has spoken and fallen silent, or hangs up, or the microphone goes away.
 * Null when they said nothing.
 */
export function recordClip(signal: AbortSignal, hangUp?: AbortSignal): Promise<Clip | null> {
  const releaseAudio = holdMobileAudio();
  // A recording that was just cancelled may still have the microphone, and resets the audio mode.
  const recording = recordingsSettled().then(() => recordClipOwned(signal, hangUp));
  recordings.add(recording);
  return recording.finally(() => {
    recordings.delete(recording);
    releaseAudio();
  });
}

async function recordClipOwned(signal: AbortSignal, hangUp = signal): Promise<Clip | null> {
  const isOver = () => signal.aborted || hangUp.aborted || platformAudioBusy();
  if (isOver()) return null;
  const isAllowed = await microphone.requestPermission();
  if (isOver()) return null;
  if (!isAllowed) throw new Error(t("Allow microphone access to call a bot."));
  try {
    await setAudioMode({ allowsRecording: true });
    return isOver() ? null : await recordSpeech(signal, hangUp, isOver);
  } finally {
    await setAudioMode({ allowsRecording: false }).catch(() => {});
  }
}

async function recordSpeech(signal: AbortSignal, hangUp: AbortSignal, isOver: () => boolean) {
  const loss = new AbortController();
  const recorder = microphone.newRecorder("clip", () => loss.abort());
  const hearing = (async () => {
    await recorder.prepare();
    if (isOver()) return false;
    recorder.record();
    const hasSpoken = await hearsSpeech(recorder, anySignal([signal, hangUp, loss.signal]));
    if (!hasSpoken && loss.signal.aborted) throw new Error("The recording ended by itself");
    return hasSpoken;
  })().catch((cause: unknown) => {
    throw new Error(t("Could not record. Check your microphone."), { cause });
  });
  await hearing.catch(() => {}); // thrown below, once the microphone is closed
  const recording = await recorder.stop();
  try {
    if (!(await hearing) || !recording || signal.aborted) return null;
    return { base64: await recording.readBase64(), mimeType: recording.mimeType };
  } finally {
    recording?.remove();
  }
}

async function hearsSpeech(recorder: Recorder, ending: AbortSignal): Promise<boolean> {
  let hasSpoken = false;
  let silence = 0;
  let elapsed = 0;
  while (elapsed < MAX_CLIP_MS && silence < END_SILENCE_MS && !ending.aborted) {
    await abortableDelay(POLL_MS, ending);
    elapsed += POLL_MS;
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
  /** Nobody who has hung up is asked for a consent any more. */
  hangUp?: AbortSignal | undefined;
}

export async function transcribeClip(
  clip: Clip,
  signal: AbortSignal,
  { botId, spaceId, hangUp }: TranscriptionOptions = {},
): Promise<string> {
  const context = await captureApiRequestContext(spaceId);
  await ensureVoiceConsent(botId, context, signal, hangUp);
  const timedOut = t("Request timed out");
  const deadline = requestDeadline(VOICE_RESPONSE_TIMEOUT_MS, timedOut, signal);
  const transcript = requestTranscript(clip, context, deadline.signal, hangUp);
  return withAbort(transcript, deadline.signal, timedOut).finally(deadline.dispose);
}

async function requestTranscript(
  clip: Clip,
  context: ApiRequestContext,
  signal: AbortSignal,
  hangUp?: AbortSignal,
) {
  const request = { audioBase64: clip.base64, mimeType: clip.mimeType };
  const response = await postVoice("transcribe", request, context, signal);
  const body = asRecord(await response.json().catch(() => undefined));
  if (response.ok) return typeof body["text"] === "string" ? body["text"] : "";
  // It may have been noise alone. Nobody who has hung up wants to hear of that.
  const isAboutSound = body["error"] !== undefined && !voiceAccountErrorText(body);
  if (hangUp?.aborted && isAboutSound) return "";
  throw voiceRefusal(body, t("Could not transcribe that."));
}

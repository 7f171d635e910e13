import { requestError } from "#client/api/fetch-json.ts";
import type { ApiRequestContext } from "#client/api/request-context.ts";
import { claimPlatformAudio } from "#client/audio/audio-owner.ts";
import { showAlert } from "#platform/controls/alert.tsx";
import { setAudioMode } from "#platform/media/audio-mode.ts";
import { microphone, type Recorder, type Recording } from "#platform/media/microphone.ts";
import { asRecord } from "#shared/net/as-record.ts";
import { abortableDelay } from "#shared/net/cancellation.ts";
import { isUnreachableStatus } from "#shared/net/failures.ts";
import { ensureVoiceConsent } from "../voice-consent.ts";
import {
  captureVoiceContext,
  failureMessage,
  type VoiceContext,
  watchForeground,
  watchVoiceContext,
} from "../voice-context.ts";
import { postVoice } from "../voice-request.ts";

const MAX_RECORDING_SECONDS = 118;
const MAX_RECORDING_BYTES = 8_388_608;
/** For both attempts together. */
const TRANSCRIPTION_TIMEOUT_MS = 120_000;
const UPLOAD_PAUSE_MS = 1000;

export type DictationStatus = "idle" | "preparing" | "recording" | "transcribing";

export interface DictationListener {
  /** "idle" comes last, when the recording is deleted and the audio is free. */
  onStatus: (status: DictationStatus) => void;
  onText: (text: string) => void;
}

export type DictationRecording = ReturnType<typeof startDictation>;

/** Records one message and has the server transcribe it. A failure is told in an alert. */
export function startDictation(botId: string, { onStatus, onText }: DictationListener) {
  const abort = new AbortController();
  const { signal } = abort;
  let context: VoiceContext | undefined;
  let recorder: Recorder | undefined;
  let recording: Recording | undefined;
  let modeSet = false;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let releaseAudio: (() => void) | undefined;
  let startup = Promise.resolve();
  let finishing: Promise<void> | undefined;
  let closing: Promise<void> | undefined;

  const cancel = () => void close();
  const askForMicrophone = watchForeground(cancel, signal);
  const capturing = captureVoiceContext(signal);
  capturing.catch(() => {}); // `record` meets the failure

  function check() {
    if (signal.aborted) throw new Error("录音已取消");
    context?.check();
  }

  /** Nothing goes on after a wait during which the dictation was cancelled. */
  async function step<Result>(work: Promise<Result>): Promise<Result> {
    return work.finally(check);
  }

  function report(failure: unknown) {
    if (!signal.aborted) showAlert("无法使用语音输入", failureMessage(failure, "请重试"));
    cancel();
  }

  async function claimAndRecord() {
    releaseAudio = await claimPlatformAudio({ cancel: close });
    if (signal.aborted) releaseAudio();
    else startup = record().catch(report);
  }

  async function record() {
    context = await step(capturing);
    watchVoiceContext(context.current, cancel, signal);
    await step(ensureVoiceConsent(botId, context.requestContext, signal));
    const { isInBackground } = await step(askForMicrophone());
    if (isInBackground) cancel();
    check();
    modeSet = true;
    await step(setAudioMode({ allowsRecording: true }));
    recorder = microphone.newRecorder("dictation", onLost);
    await step(
      recorder.prepare().catch((cause: unknown) => {
        throw new Error("无法录音，请检查麦克风", { cause });
      }),
    );
    recorder.record(MAX_RECORDING_SECONDS);
    timer = setTimeout(finish, MAX_RECORDING_SECONDS * 1000);
    onStatus("recording");
  }

  /** Nobody should go on talking to a microphone that is gone. */
  function onLost() {
    if (finishing || signal.aborted) return;
    showAlert("麦克风已断开", "已录下的内容会转成文字");
    finish();
  }

  function finish() {
    if (!recorder || finishing || signal.aborted) return;
    clearTimeout(timer);
    onStatus("transcribing");
    finishing = transcribe().then(cancel, report);
  }

  async function transcribe() {
    await step(releaseDevice());
    if (!recording || !context) throw new Error("录音为空");
    if (recording.size() > MAX_RECORDING_BYTES) throw new Error("录音过长");
    const audioBase64 = await step(recording.readBase64());
    timer = setTimeout(() => report(new Error("转写超时，请重试")), TRANSCRIPTION_TIMEOUT_MS);
    const sound = { botId, audioBase64, mimeType: recording.mimeType };
    const response = await upload(sound, context.requestContext);
    // A proxy in between may answer with a page of its own.
    const { text, error } = asRecord(await step(response.json().catch(() => undefined)));
    if (!response.ok || typeof text !== "string")
      throw new Error((typeof error === "string" && error) || "转写失败");
    onText(text);
  }

  /** Tries once more before the recording is deleted: nobody wants to say it all again. */
  async function upload(sound: object, requestContext: ApiRequestContext) {
    const post = () => postVoice("transcribe-managed", sound, requestContext, signal);
    const response = await post().catch(() => undefined);
    if (response && !isUnreachableStatus(response.status)) return response;
    await step(abortableDelay(UPLOAD_PAUSE_MS, signal));
    return post().catch((failure: unknown) => Promise.reject(requestError(failure, signal)));
  }

  async function releaseDevice() {
    const [taken, wasModeSet] = [recorder, modeSet];
    recorder = undefined;
    modeSet = false;
    if (taken) recording = await taken.stop();
    if (wasModeSet) await setAudioMode({ allowsRecording: false }).catch(() => {});
  }

  function close(): Promise<void> {
    abort.abort();
    clearTimeout(timer);
    return (closing ??= cleanUp());
  }

  /** Waits for the step under way, which may still open the microphone or write the file. */
  async function cleanUp() {
    await startup;
    await finishing;
    await releaseDevice();
    recording?.remove();
    releaseAudio?.();
    onStatus("idle");
  }

  onStatus("preparing");
  claimAndRecord().catch(report);
  return { finish, close };
}

import { holdMobileAudio, platformAudioBusy } from "#client/audio/audio-owner.ts";
import { reportMobileError } from "#client/monitoring/crash-monitoring.ts";
import { t } from "#i18n/t.ts";
import { type RecognitionEngine, recognitionEngine } from "#platform/media/speech-recognition.ts";
import { joinHeard } from "#shared/voice/join-heard.ts";

/** So long without a new word ends the utterance. */
export const ENDPOINT_SILENCE_MS = 1200;
const FIRST_RESTART_MS = 250;
const MAX_RESTART_MS = 2000;
const MAX_DEAD_RESTARTS = 5;
const STOP_TIMEOUT_MS = 2000;

const fatalErrors = new Set([
  "not-allowed",
  "service-not-allowed",
  "audio-capture",
  "language-not-supported",
  "bad-grammar",
]);
const transientErrors = new Set(["client", "busy", "network", "unknown", "too-many-requests"]);

/** A listening ends with at most one of `onFinal` and `onGiveUp`; a stopped one with neither. */
export interface HearingCallbacks {
  onInterim?: (text: string) => void;
  /** Never empty. */
  onFinal: (text: string) => void;
  onGiveUp?: (reason: "idle" | "failed") => void;
}

export interface ListenOptions extends HearingCallbacks {
  lang?: string | undefined;
  signal?: AbortSignal;
}

let replacement: RecognitionEngine | undefined;
let stopListening: (() => void) | undefined;
let stopCount = 0;
/** The stops that still wait for the engine's end, each with what finishes it. */
const pendingStops = new Map<Promise<void>, () => void>();

const loadEngine = () => replacement ?? recognitionEngine();

export function setSpeechRecognizer(engine: RecognitionEngine): void {
  for (const finish of pendingStops.values()) finish();
  replacement = engine;
}

/** Asks for the permission, where recognition exists. */
export async function available(): Promise<boolean> {
  try {
    const engine = loadEngine();
    return engine !== null && engine.isAvailable() && (await engine.requestPermission());
  } catch {
    return false;
  }
}

/** Hears one utterance. Resolves once listening has begun, or when a newer caller has taken over. */
export async function listen(options: ListenOptions): Promise<void> {
  const stopped = stopAndWait();
  const ownCount = stopCount;
  await stopped;
  if (stopCount !== ownCount || options.signal?.aborted || platformAudioBusy()) return;
  const engine = loadEngine();
  if (!engine) throw new Error("");
  beginListening(engine, options);
}

export function stop(): void {
  const stopIt = stopListening;
  stopListening = undefined;
  stopCount += 1;
  stopIt?.();
}

/** Fails as long as the engine holds on to the microphone. */
export async function stopAndWait(): Promise<void> {
  stop();
  await Promise.all(pendingStops.keys());
}

/** Engines end by themselves after a few seconds. This restarts them and joins what they heard. */
function beginListening(engine: RecognitionEngine, options: ListenOptions) {
  const { signal, onInterim, onFinal, onGiveUp } = options;
  const lang = options.lang || "en-US";
  const joined = (...texts: string[]) => joinHeard(texts, lang);
  const releaseAudio = holdMobileAudio();
  let isStarting = false;
  /** The words that are final, and those that the engine may still correct. */
  let [carried, heard] = ["", ""];
  let deadRestarts = 0;
  let hadTransientError = false;
  let silence: ReturnType<typeof setTimeout> | undefined;
  let restart: ReturnType<typeof setTimeout> | undefined;

  function finish(reason: "idle" | "failed", detail?: string) {
    if (detail) {
      const error = new Error(`Speech recognition stopped: ${detail}`);
      reportMobileError(error, "voice.microphone", { source: "dictation" });
    }
    const text = joined(carried, heard);
    stop();
    if (text) onFinal(text);
    else onGiveUp?.(reason);
  }

  function start() {
    hadTransientError = false;
    isStarting = true;
    try {
      engine.start({ lang, continuous: true, interimResults: true });
    } catch {
      isStarting = false;
      finish("failed", "start-failed");
    }
  }

  const unsubscribe = engine.subscribe({
    start: () => void (isStarting = false),
    result(transcript, isFinal) {
      deadRestarts = 0;
      // Some engines end a short word with an empty result. What was heard before it counts.
      const words = transcript.trim() || heard;
      [carried, heard] = isFinal ? [joined(carried, words), ""] : [carried, words];
      const text = joined(carried, heard);
      if (!text) return;
      clearTimeout(silence);
      silence = setTimeout(() => finish("idle"), ENDPOINT_SILENCE_MS);
      onInterim?.(text);
    },
    end() {
      isStarting = false;
      [carried, heard] = [joined(carried, heard), ""];
      deadRestarts += 1;
      clearTimeout(restart);
      if (deadRestarts <= MAX_DEAD_RESTARTS) {
        const delay = FIRST_RESTART_MS * 2 ** (deadRestarts - 1);
        restart = setTimeout(start, Math.min(delay, MAX_RESTART_MS));
      } else if (hadTransientError && !carried) finish("failed", "transient-restarts");
      else finish("idle");
    },
    error(code) {
      if (code !== "aborted") isStarting = false;
      if (transientErrors.has(code)) hadTransientError = true;
      if (fatalErrors.has(code)) finish("failed", code);
    },
  });

  signal?.addEventListener("abort", stop);
  stopListening = () => {
    signal?.removeEventListener("abort", stop);
    clearTimeout(silence);
    clearTimeout(restart);
    unsubscribe();
    // Also between two runs: the end that was reported may have been that of an earlier listening.
    awaitEnd(engine, isStarting, releaseAudio);
  };
  start();
}

/** An engine that is still starting would miss the abort: it gets it once it reports anything. */
function awaitEnd(engine: RecognitionEngine, isStarting: boolean, releaseAudio: () => void) {
  let timer: ReturnType<typeof setTimeout>;
  let resolveEnded: () => void;
  const ended = new Promise<void>((resolve, reject) => {
    resolveEnded = resolve;
    const fail = () => reject(new Error(t("The microphone is still in use. Try again.")));
    timer = setTimeout(fail, STOP_TIMEOUT_MS);
  });
  ended.catch(() => {}); // for those who ask with stopAndWait()

  function finish() {
    clearTimeout(timer);
    unsubscribe();
    pendingStops.delete(ended);
    releaseAudio();
    resolveEnded();
  }

  function abort() {
    isStarting = false;
    try {
      engine.abort();
    } catch {
      finish();
    }
  }

  const unsubscribe = engine.subscribe({
    start: abort,
    end: finish,
    error(code) {
      if (isStarting && code !== "aborted") abort();
    },
  });
  pendingStops.set(ended, finish);
  if (!isStarting) abort();
}

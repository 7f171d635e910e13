import { createListeners } from "#shared/state/listeners.ts";
import { joinHeard } from "#shared/voice/join-heard.ts";
import { microphone } from "./microphone.web.ts";
import type { RecognitionEngine, RecognitionHandlers } from "./speech-recognition.ts";

export type * from "./speech-recognition.ts";

/** TypeScript's own library doesn't describe it yet. */
interface BrowserRecognition {
  start(): void;
  abort(): void;
  addEventListener(type: "start" | "end", listener: () => void): void;
  addEventListener(type: "error", listener: (event: { error: string }) => void): void;
  addEventListener(
    type: "result",
    listener: (event: { results: SpeechRecognitionResultList }) => void,
  ): void;
}

declare global {
  var SpeechRecognition: (new () => BrowserRecognition) | undefined;
  var webkitSpeechRecognition: (new () => BrowserRecognition) | undefined;
}

/** A browser may never report the end of a recognition that was aborted. */
const END_TIMEOUT_MS = 500;

const events = createListeners<[tell: (handlers: Partial<RecognitionHandlers>) => void]>();
let running: BrowserRecognition | undefined;

export function recognitionEngine(): RecognitionEngine | null {
  const Recognition = globalThis.SpeechRecognition ?? globalThis.webkitSpeechRecognition;
  if (!Recognition) return null;
  return {
    isAvailable: () => true,
    requestPermission: microphone.requestPermission,
    start(options) {
      const recognition = forwardEvents(Object.assign(new Recognition(), options), options.lang);
      recognition.start();
      running = recognition;
    },
    abort() {
      const aborted = running;
      aborted?.abort();
      if (aborted) setTimeout(tellEnd, END_TIMEOUT_MS, aborted);
      else tellEnd(undefined);
    },
    subscribe: (handlers) => events.subscribe((tell) => tell(handlers)),
  };
}

/** Each recognition ends once. Whatever it still reports then is not about the next one. */
function tellEnd(recognition: BrowserRecognition | undefined) {
  if (recognition !== running) return;
  running = undefined;
  events.notify((to) => to.end?.());
}

function forwardEvents(recognition: BrowserRecognition, language: string) {
  function tell(event: (handlers: Partial<RecognitionHandlers>) => void) {
    if (recognition === running) events.notify(event);
  }
  recognition.addEventListener("start", () => tell((to) => to.start?.()));
  recognition.addEventListener("end", () => tellEnd(recognition));
  recognition.addEventListener("error", ({ error }) => tell((to) => to.error?.(error)));
  // Each event lists all results of the run again, so none of them has to count as final.
  let pieces: string[] = [];
  recognition.addEventListener("result", ({ results }) => {
    // A final result may be empty after its words were there.
    const heard = Array.from(results, (result) => result[0]?.transcript.trim());
    pieces = heard.map((piece, index) => piece || (pieces[index] ?? ""));
    const last = results.length - 1;
    const words = pieces.filter((_, index) => index === last || !isGuess(results[index]));
    tell((to) => to.result?.(joinHeard(words, language), false));
  });
  return recognition;
}

/** Chrome on Android adds a result for each new guess, and marks all of them as final. */
const isGuess = (result: SpeechRecognitionResult | undefined) =>
  result?.isFinal && result[0]?.confidence === 0;

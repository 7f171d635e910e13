import { createListeners } from "#shared/state/listeners.ts";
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
    listener: (event: { resultIndex: number; results: SpeechRecognitionResultList }) => void,
  ): void;
}

declare global {
  var SpeechRecognition: (new () => BrowserRecognition) | undefined;
  var webkitSpeechRecognition: (new () => BrowserRecognition) | undefined;
}

const events = createListeners<[tell: (handlers: Partial<RecognitionHandlers>) => void]>();
let running: BrowserRecognition | undefined;

export function recognitionEngine(): RecognitionEngine | null {
  const Recognition = globalThis.SpeechRecognition ?? globalThis.webkitSpeechRecognition;
  if (!Recognition) return null;
  return {
    isAvailable: () => true,
    requestPermission: microphone.requestPermission,
    start(options) {
      const recognition = forwardEvents(Object.assign(new Recognition(), options));
      recognition.start();
      running = recognition;
    },
    abort() {
      if (running) running.abort();
      else tellEnd();
    },
    subscribe: (handlers) => events.subscribe((tell) => tell(handlers)),
  };
}

function tellEnd() {
  running = undefined;
  events.notify((to) => to.end?.());
}

function forwardEvents(recognition: BrowserRecognition) {
  recognition.addEventListener("start", () => events.notify((to) => to.start?.()));
  recognition.addEventListener("end", tellEnd);
  recognition.addEventListener("error", ({ error }) => events.notify((to) => to.error?.(error)));
  // A browser reports all that has changed at once: first what is final, then what is not.
  recognition.addEventListener("result", ({ resultIndex, results }) => {
    const changed = Array.from(results).slice(resultIndex);
    for (const isFinal of [true, false]) {
      const pieces = changed.filter((result) => result.isFinal === isFinal);
      const text = pieces.map((result) => result[0]?.transcript ?? "").join(" ");
      if (pieces.length > 0) events.notify((to) => to.result?.(text, isFinal));
    }
  });
  return recognition;
}

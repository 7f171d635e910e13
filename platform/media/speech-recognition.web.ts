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
    listener: (event: { results: SpeechRecognitionResultList }) => void,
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
  // Each event lists all results of the run again, so none of them has to count as final.
  let pieces: string[] = [];
  recognition.addEventListener("result", ({ results }) => {
    // A final result may be empty after its words were there.
    const heard = Array.from(results, (result) => result[0]?.transcript.trim());
    pieces = heard.map((piece, index) => piece || (pieces[index] ?? ""));
    events.notify((to) => to.result?.(joinPieces(pieces), false));
  });
  return recognition;
}

/** Chrome on Android adds a result for each new word, and each repeats the words before it. */
function joinPieces(pieces: readonly string[]): string {
  const said: string[] = [];
  for (const piece of pieces) {
    const repeated = said.findIndex((_, index) => repeats(piece, said.slice(index).join(" ")));
    said.splice(repeated < 0 ? said.length : repeated, said.length, piece);
  }
  return said.join(" ");
}

const repeats = (piece: string, words: string) =>
  piece.toLowerCase().startsWith(words.toLowerCase());

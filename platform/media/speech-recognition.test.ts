/*
 * Checks how the recognition engine turns a browser's result events into one transcript, and how
 * it keeps an aborted run apart from the next. A fake recognizer notes itself in `running` when
 * started, `hear` sends results to the newest one, and what the engine reports gathers in `told`.
 * The engine is shared by the tests, so each begins with a new run that takes the place of the
 * last.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { recognitionEngine } from "#platform/media/speech-recognition.ts";

const running: EventTarget[] = [];

class Recognition extends EventTarget {
  start() {
    running.push(this);
  }
  abort() {}
}

// Has to come before the next line: without a recognizer among the globals the engine is null.
Object.assign(globalThis, { SpeechRecognition: Recognition });
const engine = recognitionEngine()!;
const start = (lang = "en-US") => engine.start({ lang, continuous: true, interimResults: true });
let told: string[];

beforeEach(() => {
  vi.useFakeTimers();
  told = [];
  const unsubscribe = engine.subscribe({
    result: (text) => told.push(text),
    end: () => told.push("end"),
  });
  start();
  return () => {
    unsubscribe();
    vi.useRealTimers();
  };
});

/** A result that begins with "~" is a guess of Chrome on Android. */
function hear(words: string[], recognition = running.at(-1)) {
  // Each event lists the results of the whole run, as the engine expects, not just the new ones.
  const results = words.map((transcript) => {
    const confidence = transcript.startsWith("~") ? 0 : 0.9;
    return Object.assign([{ transcript: transcript.replace("~", ""), confidence }], {
      isFinal: true,
    });
  });
  recognition?.dispatchEvent(Object.assign(new Event("result"), { results }));
}

test.each<[string, string[][], string]>([
  ["what is final and what isn't", [["How are"], ["How are you", " doing"]], "How are you doing"],
  [
    "a guess that is corrected",
    [["~set a timer for twenty", "~set a timer for 25 minutes"]],
    "set a timer for 25 minutes",
  ],
  [
    "guesses at a second sentence",
    [["~go", "go home", "~then", "~then call Ada"]],
    "go home then call Ada",
  ],
  ["a number that begins like the one before it", [["10", "100"]], "10 100"],
  ["one result that is replaced", [["what"], ["what is"]], "what is"],
  [
    "a final result that is empty",
    [
      ["hello", "yes"],
      ["hello", ""],
    ],
    "hello yes",
  ],
])("%s", (_, events, text) => {
  // In "guesses at a second sentence" pieces 0 and 2 are dropped as guesses, while 3 stays because
  // it is last.
  for (const words of events) hear(words);
  expect(told.at(-1)).toBe(text);
});

test("one Japanese phrase in two results", () => {
  engine.abort();
  vi.advanceTimersByTime(500);
  start("ja-JP");
  hear(["部屋は四〇", "七二です"]);
  expect(told.at(-1)).toBe("部屋は四〇七二です");
});

test("a run whose end is never reported has ended half a second after it was aborted", () => {
  const aborted = running.at(-1);
  engine.abort();
  vi.advanceTimersByTime(500);
  start();
  hear(["too late"], aborted);
  // This late "end" must add nothing, since the timeout has already told one.
  aborted?.dispatchEvent(new Event("end"));
  hear(["hello"]);
  expect(told).toEqual(["end", "hello"]);
});

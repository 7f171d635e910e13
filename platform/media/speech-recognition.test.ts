import { expect, test } from "vitest";
import { recognitionEngine } from "#platform/media/speech-recognition.ts";

const running: EventTarget[] = [];

class Recognition extends EventTarget {
  start() {
    running.push(this);
  }
  abort() {}
}

/** What the app has heard after each of a browser's events, whose results are those given. */
function hear(...events: string[][]): string[] {
  Object.assign(globalThis, { SpeechRecognition: Recognition });
  const heard: string[] = [];
  const engine = recognitionEngine();
  const unsubscribe = engine?.subscribe({ result: (text) => heard.push(text) });
  engine?.start({ lang: "en-US", continuous: true, interimResults: true });
  for (const words of events) {
    const results = words.map((transcript) => [{ transcript }]);
    running.at(-1)?.dispatchEvent(Object.assign(new Event("result"), { results }));
  }
  unsubscribe?.();
  return heard;
}

test.each<[string, string[][], string]>([
  ["what is final and what isn't", [["How are"], ["How are you", " doing"]], "How are you doing"],
  ["a result for each word", [["what", "what is", "What is the"]], "What is the"],
  [
    "the same for a second sentence",
    [["go", "go home", "then", "then call Ada"]],
    "go home then call Ada",
  ],
  ["one result that is replaced", [["what"], ["what is"]], "what is"],
  [
    "a final result that is empty",
    [
      ["hello", "yes"],
      ["hello", ""],
    ],
    "hello yes",
  ],
])("%s", (_, events, text) => expect(hear(...events).at(-1)).toBe(text));

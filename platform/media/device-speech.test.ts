import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { deviceSpeech } from "#platform/media/device-speech.ts";

/** A browser's engine, which says one text after the other and reports only what the test lets it. */
const engine = {
  said: [] as string[],
  voices: [] as { voiceURI: string; localService: boolean }[],
  speaking: false,
  pending: false,
  /** As on iPhones before the first press. */
  isDeaf: false,
  getVoices: () => engine.voices,
  speak(utterance: Utterance) {
    if (engine.isDeaf) return;
    if (!engine.speaking) engine.said.push(utterance.text);
    engine.speaking = true;
    utterance.dispatchEvent(new Event("start"));
  },
  cancel: () => void (engine.speaking = false),
};

class Utterance extends EventTarget {
  text: string;
  constructor(text: string) {
    super();
    this.text = text;
  }
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal(
    "speechSynthesis",
    Object.assign(engine, { said: [], speaking: false, isDeaf: false }),
  );
  vi.stubGlobal("SpeechSynthesisUtterance", Utterance);
  engine.voices = [{ voiceURI: "own", localService: true }];
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

function speak(text: string) {
  const state = { isOver: false };
  void deviceSpeech.speak(text).then(() => (state.isOver = true));
  return state;
}

test("speech is over when the engine has fallen silent without a word", async () => {
  const speech = speak("Hello");
  await vi.advanceTimersByTimeAsync(5000);
  expect(speech.isOver).toBe(false);
  engine.speaking = false;
  await vi.advanceTimersByTimeAsync(1000);
  expect(speech.isOver).toBe(true);
});

test("a text that the engine passes over counts as not spoken", async () => {
  engine.isDeaf = true;
  const outcome = deviceSpeech.speak("Hello").then(
    () => "spoken",
    () => "not spoken",
  );
  await vi.advanceTimersByTimeAsync(1000);
  expect(await outcome).toBe("not spoken");
});

test("an engine that is stuck is freed for the next text", async () => {
  const speech = speak("Hello");
  await vi.advanceTimersByTimeAsync(20_000);
  expect(speech.isOver).toBe(true);
  speak("Next");
  expect(engine.said).toEqual(["Hello", "Next"]);
});

test("a stopped text neither goes on nor cuts the next one off", async () => {
  engine.voices = [{ voiceURI: "far", localService: false }];
  const text = "word, ".repeat(50);
  const speech = speak(text);
  await vi.advanceTimersByTimeAsync(10_000);
  await deviceSpeech.stop();
  speak(text);
  await vi.advanceTimersByTimeAsync(35_000);
  expect([speech.isOver, engine.speaking, engine.said.length]).toEqual([true, true, 2]);
});

test.each([
  ["many words, and then some more, ".repeat(10), 130],
  ["今日は東京で雨が降ります、傘を持って行ってください。".repeat(10), 40],
])("a voice from the network says %s in short pieces", async (text, longest) => {
  engine.voices = [{ voiceURI: "far", localService: false }];
  const speech = speak(text.trim());
  while (!speech.isOver) {
    engine.speaking = false;
    await vi.advanceTimersByTimeAsync(1000);
  }
  expect(engine.said.join(" ").replaceAll(" ", "")).toBe(text.replaceAll(" ", ""));
  expect(Math.max(...engine.said.map(({ length }) => length))).toBeLessThan(longest);
  expect(engine.said.every((piece) => /[,.、。]$/.test(piece))).toBe(true);
});

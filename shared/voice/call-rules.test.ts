import { afterEach, expect, test, vi } from "vitest";
import { createInterimBargeIn, isCallBargeIn } from "./barge-in.ts";
import { callClientNonce, callIdFromClientNonce, callTurnClientNonce } from "./call-nonces.ts";
import { isEchoOfSpeech, SpokenMemory, spokenMemory } from "./echo.ts";
import { isFarewell } from "./farewell.ts";

afterEach(() => {
  spokenMemory.clear();
  vi.useRealTimers();
});

const spoken = "It's going to rain in the north, and it won’t stop.";

test.each([
  ["to rain", true],
  ["rain to", false],
  ["it is going", true],
  ["going rain north maybe so", true],
  ["going rain maybe so what", false],
  ["rain", false],
  ["it is going to rain in the north and it won't stop", true],
  ["it is going to rain in the north and it won't what about Rome then", false],
])("%j is an echo: %s", (heard, isEcho) => expect(isEchoOfSpeech(heard, spoken)).toBe(isEcho));

const weather =
  "明日の東京は曇りのち雨で、最高気温は20度の予想です。傘を持って行くことをおすすめします。";

test.each([
  ["明日の東京は曇り後雨で最高気温は20度の予想です", "echo"],
  ["予想です", "echo"],
  [weather, "echo"],
  ["大阪はどうですか", "interruption"],
  ["等一下", "interruption"],
  ["はい", "neither"],
  ["नमस्ते", "neither"],
])("while the bot speaks Japanese, %j is an %s", (heard, what) => {
  spokenMemory.remember(weather);
  const isEcho = spokenMemory.isEcho(heard, 0.4);
  const meaning = isCallBargeIn(heard) ? "interruption" : "neither";
  expect(isEcho ? "echo" : meaning).toBe(what);
});

test("what was said is forgotten after 15 seconds", () => {
  const memory = new SpokenMemory();
  memory.remember(spoken, 0);
  expect([15_000, 15_001].map((now) => memory.isEcho("to rain", 0.6, now))).toEqual([true, false]);
});

test.each([
  ["No!", true],
  ["Peter", false],
  ["what about", true],
  ["the north", false],
])("%j interrupts: %s", (heard, interrupts) => {
  spokenMemory.remember(spoken);
  expect(isCallBargeIn(heard)).toBe(interrupts);
});

test("interim words interrupt 300 ms after the first two, unless they are taken back", () => {
  vi.useFakeTimers();
  let interruptions = 0;
  const { hear } = createInterimBargeIn(() => (interruptions += 1));
  for (const text of ["what about", "what", "what about", "what about that"]) {
    expect(interruptions).toBe(0);
    hear(text);
    vi.advanceTimersByTime(200);
  }
  expect(interruptions).toBe(1);
});

test.each([
  ["Okay, thanks, bye!", true],
  ["bye bye", true],
  ["That’s it", true],
  ["thank you", false],
  ["bye Ada", false],
  ["ok ok ok ok ok ok ok ok bye", false],
  ["", false],
])("%j is a farewell: %s", (text, is) => expect(isFarewell(text)).toBe(is));

test.each([
  [callClientNonce("c"), "c"],
  [callTurnClientNonce("c", 2), "c"],
  ["call:a:b:c", "a:b"],
  ["call:c", undefined],
  ["call::x", undefined],
  ["Call:c:x", undefined],
])("a nonce names its call (%#)", (nonce, callId) => {
  expect(callIdFromClientNonce(nonce)).toBe(callId);
});

test("nonces that could be misread are refused", () => {
  expect(() => callClientNonce("a:b")).toThrow('callId must not contain ":": a:b');
  expect(() => callTurnClientNonce("a", 0)).toThrow("Invalid call turn");
});

/*
 * Checks, on a faked clock, how much time two painters in a row give a highlighter that uses up
 * all it gets.
 */
import { expect, test, vi } from "vitest";
import { codePainter } from "./code-painter.ts";
import type { Highlight } from "./highlighter.ts";

test("code that takes too long stays plain, and what comes with it after a shorter time", () => {
  vi.useFakeTimers();
  const times: number[] = [];
  const tooSlow: Highlight = (_code, _language, until) => {
    times.push(until - performance.now());
    vi.advanceTimersByTime(until - performance.now());
    return undefined;
  };
  for (const paint of [codePainter(), codePainter()]) {
    while (!paint("a\n\nb", "js", false, tooSlow).isDone) vi.advanceTimersByTime(100);
    expect(paint("a\n\nb", "js", false, tooSlow).lines).toEqual([
      [{ text: "a", kind: "plain" }],
      [],
      [{ text: "b", kind: "plain" }],
    ]);
  }
  // The second painter starts 0 ms after the first gave up, so it gets 50 + 0 / 100.
  expect(times).toEqual([400, 50]);
  vi.useRealTimers();
});

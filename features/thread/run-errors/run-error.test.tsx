/*
 * Checks under fake timers that the hook drops the reset date by itself at the very millisecond
 * the limit ends.
 */
import { act, renderHook } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { useRunError } from "./run-error.ts";

test("the end of a limit is no longer told once it has come", () => {
  vi.useFakeTimers({ now: Date.UTC(2026, 0, 1) });
  const body = { error: { message: "Daily limit reached. Resets 2026-02-05T00:00:00Z" } };
  const { result } = renderHook(() => useRunError(`402: ${JSON.stringify(body)}`));
  // That is 3,024,000,000 ms against a longest wait of 2,147,483,647, so the hook must set a
  // second timer when the first runs out.
  const untilFebruary5 = 35 * 86_400_000; // longer than a timer can wait
  act(() => void vi.advanceTimersByTime(untilFebruary5 - 1));
  expect(result.current?.summary).toMatch(/ Resets Feb 5\.$/);
  act(() => void vi.advanceTimersByTime(1));
  expect(result.current?.resetAt).toBeUndefined();
  vi.useRealTimers();
});

/*
 * Checks when `useForegroundPoll` starts a run, with fake timers and with runs that stay open
 * until a test settles them.
 */
import { act, renderHook } from "@testing-library/react";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { useForegroundPoll } from "./use-foreground-poll.ts";

const PAUSE = 15_000;
let runs: PromiseWithResolvers<unknown>[];
const run = () => {
  const own = Promise.withResolvers<unknown>();
  runs.push(own);
  return own.promise;
};

beforeEach(() => {
  vi.useFakeTimers();
  runs = [];
});
afterEach(() => void vi.useRealTimers());

const poll = () =>
  renderHook((isEnabled: boolean) => useForegroundPoll(run, PAUSE, isEnabled), {
    initialProps: true,
  });
const pass = (time: number) => act(() => vi.advanceTimersByTimeAsync(time));

test("the pause begins when a run has ended", async () => {
  poll();
  // Two whole pauses go by without a second run, because the timer is set only after the first has
  // ended. From there 14,999 ms are too few and 15,000 are enough.
  await pass(2 * PAUSE);
  expect(runs).toHaveLength(1);
  runs[0]!.resolve(undefined);
  await pass(PAUSE - 1);
  expect(runs).toHaveLength(1);
  await pass(1);
  expect(runs).toHaveLength(2);
});

test("whoever comes back waits for the run that is under way", async () => {
  const { rerender } = poll();
  // The effect starts over, but finds the open run in `inFlight` and waits for it. Only the newer
  // effect then sets a timer, hence two runs and not three.
  rerender(false);
  rerender(true);
  await pass(0);
  expect(runs).toHaveLength(1);
  runs[0]!.resolve(undefined);
  await pass(PAUSE);
  expect(runs).toHaveLength(2);
});

test("another subject begins at once, and has its own run", async () => {
  const { rerender } = renderHook((id: string) => useForegroundPoll(run, undefined, true, id), {
    initialProps: "ada",
  });
  // The open run belongs to "ada", so "milo" doesn't wait for it.
  rerender("milo");
  expect(runs).toHaveLength(2);
  for (const each of runs) each.resolve(undefined);
  await pass(2 * PAUSE);
  expect(runs).toHaveLength(2); // without an interval
});

test("false ends it until it is enabled anew", async () => {
  const { rerender } = poll();
  runs[0]!.resolve(false);
  await pass(10 * PAUSE);
  expect(runs).toHaveLength(1);
  rerender(false);
  rerender(true);
  expect(runs).toHaveLength(2);
});

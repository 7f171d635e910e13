/*
 * Checks the four helpers that tie waiting to an abort signal. They differ in how they end: a
 * delay resolves, awaited work rejects with the signal's reason, and combined signals and
 * deadlines pass a reason on.
 */
import { afterEach, expect, test, vi } from "vitest";
import { abortableDelay, anySignal, requestDeadline, withAbort } from "./cancellation.ts";

// Runs after a failed test too, so fake time can't leak into the next one.
afterEach(() => void vi.useRealTimers());

test("a delay ends with its signal", async () => {
  const controller = new AbortController();
  const delay = abortableDelay(60_000, controller.signal);
  controller.abort(new Error("Closed"));
  await expect(delay).resolves.toBeUndefined();
  // The signal has already aborted, so no timer is started.
  await expect(abortableDelay(60_000, controller.signal)).resolves.toBeUndefined();
});

test("without a combined signal of the platform's own", ({ onTestFinished }) => {
  // Without `AbortSignal.any` the function has to take its own path with listeners.
  vi.stubGlobal("AbortSignal", {});
  onTestFinished(() => void vi.unstubAllGlobals());

  const [first, second] = [new AbortController(), new AbortController()];
  const either = anySignal([first.signal, second.signal]);
  // The first abort removes the listeners from both signals, so the later one can't change the
  // reason.
  second.abort("second");
  first.abort("first");
  expect(either.reason).toBe("second");
  expect(anySignal([new AbortController().signal, second.signal]).reason).toBe("second");
});

test("work is no longer waited for once the signal aborts", async () => {
  const controller = new AbortController();
  const waiting = withAbort(new Promise(() => {}), controller.signal);
  const reason = new Error("Closed");
  controller.abort(reason);
  await expect(waiting).rejects.toBe(reason);
  // Both sides fail here. The abort is looked at before the work, so its reason wins over "late".
  await expect(withAbort(Promise.reject(new Error("late")), controller.signal)).rejects.toBe(
    reason,
  );
  await expect(withAbort(Promise.resolve(1), new AbortController().signal)).resolves.toBe(1);
});

test("a deadline aborts in time, with its parent, or not at all", () => {
  vi.useFakeTimers();
  const parent = new AbortController();
  const [late, disposed] = [requestDeadline(50, "Too late"), requestDeadline(50, "Never")];
  const child = requestDeadline(500, "Too late", parent.signal);
  disposed.dispose();
  // At 50 ms `late` is due, while `child` has 450 ms left and can only end through its parent.
  vi.advanceTimersByTime(50);
  expect(late.signal.reason).toEqual(new Error("Too late"));
  expect(disposed.signal.aborted).toBe(false);
  parent.abort("closed");
  expect(child.signal.reason).toBe("closed");
});

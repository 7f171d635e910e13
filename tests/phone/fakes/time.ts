/*
 * Gives the app its timers and a clock in milliseconds that starts at 0. The timers are Node's
 * own, but their callbacks run through `device.enter`, and a map keeps them so that all can be
 * stopped when the device is killed. Stopping the clock doesn't hold up the timers.
 */
import { fake } from "../device.ts";

export const time = fake((device) => {
  const timers = new Map<number, NodeJS.Timeout>();
  let lastId = 0;
  const origin = Date.now();
  let began = origin;
  let stoppedAt: number | undefined;
  const now = () => stoppedAt ?? Date.now() - began;

  const timer =
    (repeats: boolean) =>
    (run: (...args: unknown[]) => void, ms = 0, ...args: unknown[]) => {
      // Ids start at 1, so 0 stands for no timer.
      if (device.killed.aborted) return 0;
      const id = ++lastId;
      const due = () => {
        if (!repeats) timers.delete(id);
        device.enter(() => run(...args));
      };
      timers.set(id, (repeats ? setInterval : setTimeout)(due, ms));
      return id;
    };
  const once = timer(false);

  function clear(id: number) {
    // Node's `clearTimeout` ends intervals too and ignores an unknown id.
    clearTimeout(timers.get(id));
    timers.delete(id);
  }

  device.killed.addEventListener("abort", () => timers.forEach(clearTimeout));
  Object.assign(device.globals, {
    setTimeout: once,
    setInterval: timer(true),
    requestAnimationFrame: (run: (time: number) => void) => once(() => run(now()), 16),
    clearTimeout: clear,
    clearInterval: clear,
    cancelAnimationFrame: clear,
    nativePerformanceNow: now,
  });
  device.nativeModule("NativePerformanceCxx", {
    now,
    timeOrigin: () => origin,
    getSupportedPerformanceEntryTypes: () => [],
  });
  device.nativeModule("NativeMicrotasksCxx", {
    queueMicrotask: (run: () => void) => queueMicrotask(() => device.enter(run)),
  });
  device.nativeModule("NativeIdleCallbacksCxx", {
    requestIdleCallback: (run: (deadline: object) => void) =>
      once(() => run({ didTimeout: false, timeRemaining: () => 50 })),
    cancelIdleCallback: clear,
  });
  return {
    /** Touches are timed by this clock, too. */
    now,
    /** While it stands still, a busy machine can't come between two presses. */
    stopAt: (at: number) => void (stoppedAt = at),
    goOn() {
      // Moves the start so that the clock goes on from where it stood: stopped at 500 with
      // `Date.now()` at 9000, `began` becomes 8500. This must come first, while `now` still
      // returns the 500.
      began = Date.now() - now();
      stoppedAt = undefined;
    },
  };
});

/*
 * Drives the startup watchdog with fake timers, a fake app state and a list that collects the
 * reported messages. The watchdog keeps its progress in module variables, so each test imports a
 * fresh copy after the modules were reset and the mocks registered.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { AppStateName } from "#platform/runtime/app-state.ts";

let state: AppStateName;
let listeners: Set<(state: AppStateName) => void>;
let reports: unknown[];

beforeEach(() => {
  vi.useFakeTimers();
  vi.resetModules();
  state = "active";
  listeners = new Set();
  reports = [];
  // Unlike vi.mock, doMock isn't hoisted and affects only later imports, which is why the tests
  // import the watchdog dynamically.
  vi.doMock("#platform/runtime/app-state.ts", () => ({
    appState: {
      current: () => state,
      onChange(listener: (state: AppStateName) => void) {
        listeners.add(listener);
        return () => void listeners.delete(listener);
      },
    },
  }));
  vi.doMock("./crash-monitoring.ts", () => ({
    reportMobileError: (error: Error) => void reports.push(error.message),
  }));
});
afterEach(() => void vi.useRealTimers());

const enter = (next: AppStateName) => {
  state = next;
  for (const listener of listeners) listener(next);
};
const never = new Promise(() => {});

test("a launch has twenty seconds in the foreground", async () => {
  const watchdog = await import("./watchdog.ts");
  watchdog.startMobileStartupWatchdog();
  void watchdog.trackMobileStartup("server", never);
  void watchdog.trackMobileStartup("language", never);
  await watchdog.trackMobileStartup("inbox", Promise.resolve());
  // Fifteen of the twenty seconds are used up here. The minute in the background costs nothing, so
  // 4999 ms more make 19,999, and the last millisecond sets off the report.
  vi.advanceTimersByTime(15_000);
  enter("background");
  vi.advanceTimersByTime(60_000);
  enter("active");
  vi.advanceTimersByTime(4999);
  expect(reports).toEqual([]);
  vi.advanceTimersByTime(1);
  expect(reports).toEqual(["Mobile startup stalled: language, server"]);
  expect(listeners.size).toBe(0);
});

test("a launch that nobody sees, or that is finished, is not reported", async () => {
  state = "background";
  const watchdog = await import("./watchdog.ts");
  watchdog.startMobileStartupWatchdog();
  // No timer runs yet, since the launch began in the background.
  vi.advanceTimersByTime(60_000);
  enter("active");
  watchdog.completeMobileStartup();
  vi.advanceTimersByTime(60_000);
  expect(reports).toEqual([]);
});

test("a step that fails is reported, and fails for whoever waits for it", async () => {
  const watchdog = await import("./watchdog.ts");
  watchdog.startMobileStartupWatchdog();
  watchdog.markMobileStartupMounted();
  const step = watchdog.trackMobileStartup("server", Promise.reject(new Error("no disk")));
  await expect(step).rejects.toThrow("no disk");
  // The failed step no longer counts as pending, so the stall names the phase: "render", because
  // the layout was marked as mounted.
  vi.advanceTimersByTime(20_000);
  expect(reports).toEqual(["no disk", "Mobile startup stalled: render"]);
});

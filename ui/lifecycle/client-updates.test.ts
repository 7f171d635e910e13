/*
 * Plays through updates on a fake device that notes its steps in order. The fakes are written into
 * the shared `appUpdates` object, which the code under test reads anew at each call, so a test can
 * change one property and leave the others. Alerts are kept with their arguments, and the tests
 * press or dismiss them by hand.
 */
import { beforeEach, expect, test, vi } from "vitest";
import type { ShowAlert } from "#platform/controls/alert.tsx";
import { type AppStateName, appState } from "#platform/runtime/app-state.ts";
import { appUpdates } from "#platform/runtime/updates.ts";
import {
  applyRequiredUpdate,
  clientBuildHeaders,
  noteClientUpdateRequired,
  watchForegroundUpdates,
} from "./client-updates.ts";

/**
 * `vi.mock` is moved above the imports, so what its factories use has to be hoisted too.
 */
const device = vi.hoisted(() => ({
  alerts: [] as Parameters<ShowAlert>[],
  steps: [] as string[],
}));
vi.mock("#platform/controls/alert.tsx", () => ({
  showAlert: (...alert: Parameters<ShowAlert>) => device.alerts.push(alert),
}));
vi.mock("#platform/device/links.ts", () => ({
  openAddress: async () => void device.steps.push("package"),
}));

/** The browser's form, before a phone's takes its place. */
const pageUpdates = { ...appUpdates };

/**
 * A timer fires after the promise callbacks that are waiting, so a chain of fakes that resolve at
 * once has run to its end by then.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve));

beforeEach(() => {
  device.alerts = [];
  device.steps = [];
  Object.assign(appUpdates, {
    isEnabled: true,
    createdAt: new Date("2026-09-14T08:30:00Z"),
    // `push` returns the new length, which is at least 1, so this notes the step and also reports
    // an update.
    check: async () => device.steps.push("check") > 0,
    fetch: async () => void device.steps.push("fetch"),
    reload: async () => void device.steps.push("reload"),
  });
});

test("requests name the build where it is known", () => {
  expect(clientBuildHeaders()).toEqual({ "x-tovela-client-build": "mobile/20260914083000" });
  // An invalid date still counts as an object, so only its time, which is NaN, tells that the
  // build is unknown.
  appUpdates.createdAt = new Date(Number.NaN);
  expect(clientBuildHeaders()).toEqual({});
});

test("calls that are refused together ask once, later ones again", async () => {
  noteClientUpdateRequired();
  noteClientUpdateRequired();
  expect(device.alerts).toHaveLength(1);
  const [title, , buttons, options] = device.alerts[0]!;
  expect(title).toBe("Update required");
  expect(options?.cancelable).toBe(false);
  // The press runs check, fetch and reload. Only when that is over may a refused call ask again,
  // hence the wait before the next one.
  buttons?.[0]?.onPress?.();
  await settle();
  expect(device.steps).toEqual(["check", "fetch", "reload"]);
  noteClientUpdateRequired();
  expect(device.alerts).toHaveLength(2);
  // Dismissing releases the question without any update, so the third alert can appear.
  device.alerts[1]?.[3]?.onDismiss?.();
  noteClientUpdateRequired();
  expect(device.alerts).toHaveLength(3);
});

test.each([
  ["there is none", { check: async () => false }],
  ["it can't be fetched", { fetch: () => Promise.reject(new Error("offline")) }],
  ["the build takes none", { isEnabled: false }],
])("the app's package is offered when %s", async (_, updates) => {
  // Each case replaces one fake. A check may have been noted before the package is opened, so only
  // the last step is compared.
  Object.assign(appUpdates, updates);
  await applyRequiredUpdate();
  expect(device.steps.at(-1)).toBe("package");
});

test("a page is up to date as soon as it is loaded anew", async () => {
  // The browser's own `reload` would come back with the rest of its form, so the fake is put in
  // again after it.
  const { reload } = appUpdates;
  Object.assign(appUpdates, pageUpdates, { reload });
  await applyRequiredUpdate();
  expect(device.steps).toEqual(["reload"]);
  expect(clientBuildHeaders()).toEqual({});
});

// The watch starts at minute 0. A return at 10 is too early, and it uses up that stay in the
// background. At 16 a mere `inactive` doesn't count, but a real return does. At 21 only 5 minutes
// have passed since that check.
test("a return to the app looks for updates at most every 15 minutes", () => {
  let minutes = 0;
  const listeners: ((state: AppStateName) => void)[] = [];
  appState.onChange = (listener) => {
    listeners.push(listener);
    return () => {};
  };
  watchForegroundUpdates(() => minutes * 60_000);
  const checksAt = (minute: number, ...states: AppStateName[]) => {
    minutes = minute;
    for (const state of states) listeners[0]?.(state);
    // The check is called before anything is awaited, so it can be counted right after the state
    // changes.
    return device.steps.filter((step) => step === "check").length;
  };
  expect(checksAt(10, "background", "active")).toBe(0);
  expect(checksAt(16, "inactive", "active")).toBe(0);
  expect(checksAt(16, "background", "active")).toBe(1);
  expect(checksAt(21, "background", "active")).toBe(1);
});

/*
 * Covers which links count as settings, and how the sheet closes before something else opens. The
 * registered closer is module state that outlives a test, so the tests that register one also take
 * it back. Closers and routers are stubs that push to an array, which makes the order of the calls
 * visible.
 */
import { expect, test } from "vitest";
import { redirectSystemPath } from "../lifecycle/incoming-links.ts";
import {
  closeSettingsSheet,
  isSettingsLink,
  openFromSettingsSheet,
  registerSettingsSheet,
  settingsSheetCloser,
} from "./settings-sheet.ts";

test.each([
  ["account", true],
  ["/account", true],
  ["/space?spaceId=a#b", true],
  ["tovela://account", true],
  ["TOVELA:///voice/", true],
  ["/model-picker", false],
  ["/(settings)/models", false],
  ["tovela://thread?name=/account", false],
  ["/", false],
  ["", false],
])("%s leads into the settings: %s", (link, expected) => {
  expect(isSettingsLink(link)).toBe(expected);
});

test("only the newest sheet is closed, and its predecessor can't unregister it", () => {
  const closed: string[] = [];
  const forgetFirst = registerSettingsSheet(() => closed.push("first"));
  const forgetSecond = registerSettingsSheet(() => closed.push("second"));
  // The second closer is registered by now, so the first one's undo finds a different function and
  // leaves it alone.
  forgetFirst();
  closeSettingsSheet();
  forgetSecond();
  closeSettingsSheet();
  expect(closed).toEqual(["second"]);
});

test("the sheet closes before a screen outside opens", () => {
  const steps: unknown[] = [];
  const forget = registerSettingsSheet(() => steps.push("closed"));
  openFromSettingsSheet({ push: (route) => steps.push(route) }, "/");
  expect(steps).toEqual(["closed", "/"]);

  expect(redirectSystemPath({ path: "/voice" })).toBe("/voice");
  // A settings path keeps the sheet open; the chat link below adds the third step by closing it.
  expect(steps).toHaveLength(2);
  expect(redirectSystemPath({ path: "tovela://thread?botId=a" })).toBe("tovela://thread?botId=a");
  expect(steps).toHaveLength(3);
  forget();
});

test("a sheet without a screen underneath gives way to home", () => {
  const steps: string[] = [];
  const navigation = (canGoBack: boolean) => ({
    canGoBack: () => canGoBack,
    goBack: () => steps.push("back"),
    replace: (route: string) => steps.push(route),
  });
  settingsSheetCloser(navigation(true))();
  settingsSheetCloser(navigation(false))();
  expect(steps).toEqual(["back", "index"]);
});

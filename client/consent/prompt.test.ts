/*
 * Plays through the consent alert on a device made of plain objects, with fake timers in place of
 * real waiting. The scripted answers are button positions, and the tests move the app between
 * foreground and background to see when the alert returns.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { AppStateName } from "#platform/runtime/app-state.ts";
import { FOREGROUND_FALLBACK_MS, promptAiConsent } from "./prompt.ts";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** A device whose person presses the answers one after the other. */
function device(answers: number[], openAddress: (address: string) => Promise<void>) {
  let state: AppStateName = "active";
  const listeners = new Set<(state: AppStateName) => void>();
  const asked: { message: string; buttons: string[] }[] = [];
  return {
    asked,
    go(next: AppStateName) {
      state = next;
      for (const listener of listeners) listener(next);
    },
    askAlert: async (_: string, message: string, buttons: { text: string }[]) => {
      asked.push({ message, buttons: buttons.map(({ text }) => text) });
      // With no answers left it gives -1, which stands for an alert closed without a button.
      return answers.shift() ?? -1;
    },
    openAddress,
    appState: {
      current: () => state,
      onChange(listener: (state: AppStateName) => void) {
        listeners.add(listener);
        return () => void listeners.delete(listener);
      },
    },
  };
}

const recipient = { key: "k", name: "Example", use: "voice", detail: "", allowed: false } as const;
const privacyUrl = "https://example.com";

test.each([
  [1, true],
  [0, false],
  [-1, false],
])("button %i answers %s", async (button, isAllowed) => {
  const on = device([button], async () => {});
  expect(await promptAiConsent(recipient, null, on)).toBe(isAllowed);
  expect(on.asked[0]?.buttons).toEqual(["Not now", "Allow"]);
  // The empty detail is filtered out, which leaves two paragraphs of three.
  expect(on.asked[0]?.message.split("\n\n")).toHaveLength(2);
});

test("asks again after the privacy page was read elsewhere", async () => {
  // With a privacy address there are three buttons: 1 opens the page and 2 allows.
  const on = device([1, 2], async () => {});
  const answer = promptAiConsent(recipient, privacyUrl, on);
  // Leaves at 399 ms, just before the fallback at 400 would take the page as seen. Having left,
  // the person is then waited for, even for a minute.
  await vi.advanceTimersByTimeAsync(FOREGROUND_FALLBACK_MS - 1);
  on.go("background");
  await vi.advanceTimersByTimeAsync(60_000);
  expect(on.asked).toHaveLength(1);
  on.go("active");
  // The return resolves through a timer of 0 ms, so the clock has to be moved once more.
  await vi.advanceTimersByTimeAsync(0);
  expect(await answer).toBe(true);
  expect(on.asked).toHaveLength(2);
});

test.each([
  ["that opened inside the app", async () => {}, FOREGROUND_FALLBACK_MS],
  ["that can't be opened", () => Promise.reject(new Error("No browser")), 0],
])("asks again after a page %s", async (_, openAddress, wait) => {
  const on = device([1, 2], openAddress);
  const answer = promptAiConsent(recipient, privacyUrl, on);
  // The first step lets the alert be answered and the visit begin, the second reaches the fallback
  // where one is needed, and the last runs the short timer before the alert returns.
  for (const time of [0, wait, 1]) await vi.advanceTimersByTimeAsync(time);
  expect(on.asked).toHaveLength(2);
  expect(await answer).toBe(true);
});

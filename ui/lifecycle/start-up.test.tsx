/*
 * Checks when the start-up wait ends, when the splash screen goes, and that each mount of the
 * layout starts from nothing. The module keeps one run and one progress store for all its users,
 * so unmounting a hook is what resets them between tests.
 */
import { act, renderHook, waitFor } from "@testing-library/react";
import { expect, test } from "vitest";
import { getActiveUiLocale } from "#i18n/t.ts";
import { secureStore } from "#platform/device/secure-store.ts";
import { splash } from "#platform/runtime/splash.ts";
import "../theme/appearance.ts"; // a setting is read once its code is there
import { settled, startUp, useStartUp } from "./start-up.ts";

const steps = {
  done: async () => {},
  failed: () => Promise.reject(new Error("broken")),
  slow: () => new Promise(() => {}),
};
type Step = keyof typeof steps;

const askNothing = async () => {};
/**
 * Long enough for promises that are already settled, and for the zero timeout in `startUp`, to
 * take effect.
 */
const turn = () => new Promise((resolve) => setTimeout(resolve, 20));

// A failure in the group ends the group's wait, so `failed` with `slow` is over, while `done` with
// `slow` is not. The language is awaited apart from it: a slow one holds up even a failed group,
// but a failed one counts as finished.
test.each<[Step[], Step, boolean]>([
  [["done", "done"], "done", true],
  [["done", "slow"], "done", false],
  [["failed", "slow"], "done", true],
  [["failed"], "slow", false],
  [["done"], "failed", true],
])("with the steps %j and the language %s the wait is over: %s", async (group, language, over) => {
  let isOver = false;
  const running = group.map((step) => steps[step]());
  void settled(running, steps[language]()).then(() => (isOver = true));
  await turn();
  expect(isOver).toBe(over);
});

test("the splash screen stays until the colours are known", async () => {
  let isHidden = false;
  splash.hide = async () => void (isHidden = true);
  const appearance = Promise.withResolvers<string>();
  const { read } = secureStore;
  // Holds back the appearance alone; other keys go to the real read, so nothing else can be what
  // delays the splash screen.
  secureStore.read = (key) => (key === "tovela.uiAppearance" ? appearance.promise : read(key));

  const { result } = renderHook(() => useStartUp(askNothing));
  await act(turn);
  expect([result.current, isHidden]).toEqual([false, false]);
  await act(async () => appearance.resolve("light"));
  await waitFor(() => expect([result.current, isHidden]).toEqual([true, true]));
  secureStore.read = read;
});

test("a layout that is mounted afresh reads the settings again", async () => {
  const first = renderHook(() => useStartUp(askNothing));
  await waitFor(() => expect(first.result.current).toBe(true));
  first.unmount();
  await secureStore.write("velmorix.uiLocale", "de");
  const second = renderHook(() => useStartUp(askNothing));
  // Unmounting dropped the finished run and its progress. Otherwise this would be true at once,
  // with the old language.
  expect(second.result.current).toBe(false);
  await waitFor(() => expect(second.result.current).toBe(true));
  expect(getActiveUiLocale()).toBe("de");
});

test("a layout that went before the settings were read leaves nothing to the next one", async () => {
  // The hook joins this run instead of starting its own, and its unmounting cancels the run. The
  // reads still finish, but may no longer note progress, so the next layout begins with `false`.
  const reading = startUp(askNothing);
  renderHook(() => useStartUp(askNothing)).unmount();
  await reading;
  const { result } = renderHook(() => useStartUp(askNothing));
  expect(result.current).toBe(false);
  await waitFor(() => expect(result.current).toBe(true));
});

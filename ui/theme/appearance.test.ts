/*
 * Pins down how the chosen appearance is cached, stored, announced and handed to the system. The
 * choice lives in module state and in the secure store, so the tests replace single storage
 * methods to make them slow, failing or late. What counts throughout is that the newest choice in
 * memory wins over whatever storage does.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { secureStore } from "#platform/device/secure-store.ts";
import { deviceColorScheme } from "#platform/look/color-scheme.ts";
import {
  getCachedAppearancePreference,
  loadAppearancePreference,
  mobileTokens,
  resolveMobileAppearance,
  setAppearancePreference,
  subscribeAppearance,
  UI_APPEARANCE_STORAGE_KEY,
} from "./appearance.ts";
import { darkTokens, lightTokens } from "./tokens.ts";

// The spies go first, so that the reset to "system" is written to the real store and not to a mock
// left by the last test.
beforeEach(async () => {
  vi.restoreAllMocks();
  await setAppearancePreference("system");
});

// The match is exact: "Dark" with a capital is no known choice and falls back to "system".
test.each([
  ["light", "light"],
  ["Dark", "system"],
  ["", "system"],
])("a stored %j loads as %s", async (stored, preference) => {
  await secureStore.write(UI_APPEARANCE_STORAGE_KEY, stored);
  await expect(loadAppearancePreference()).resolves.toBe(preference);
});

test("the device decides only when nothing is chosen, and counts as dark when it says nothing", () => {
  expect(resolveMobileAppearance("system", "light")).toBe("light");
  expect(resolveMobileAppearance("system", null)).toBe("dark");
  expect(mobileTokens("light", "dark")).toBe(lightTokens);
  expect(mobileTokens("system", "unspecified")).toBe(darkTokens);
});

test("a choice is in force at once and the newest is stored last, however slow a write is", async () => {
  const writes: { value: string; finish: () => void }[] = [];
  let stored = "";
  vi.spyOn(secureStore, "write").mockImplementation(
    (_key, value) =>
      new Promise((resolve) => {
        // A write counts as stored only once the test finishes it, so `stored` shows which write
        // landed last.
        const finish = () => {
          stored = value;
          resolve();
        };
        writes.push({ value, finish });
      }),
  );
  const heard = vi.fn<() => void>();
  const stop = subscribeAppearance(heard);

  const first = setAppearancePreference("light");
  const second = setAppearancePreference("dark");
  expect(getCachedAppearancePreference()).toBe("dark");
  expect(heard).toHaveBeenCalledTimes(2);

  // The second write must not start while the first is pending; otherwise a slow "light" could
  // land after "dark" and replace it.
  await vi.waitFor(() => expect(writes).toHaveLength(1));
  writes[0]?.finish();
  await first;
  await vi.waitFor(() => expect(writes).toHaveLength(2));
  writes[1]?.finish();
  await second;
  expect(stored).toBe("dark");
  stop();
});

test("a choice made while the stored one is being read stands", async () => {
  vi.spyOn(secureStore, "read").mockResolvedValue("light");
  const loading = loadAppearancePreference();
  // Not awaited, so that the choice falls between the start of the read and its result.
  void setAppearancePreference("dark");
  await expect(loading).resolves.toBe("dark");
});

test("storage that fails changes nothing for this run of the app", async () => {
  vi.spyOn(secureStore, "write").mockRejectedValue(new Error("locked"));
  vi.spyOn(secureStore, "read").mockRejectedValue(new Error("locked"));
  // Awaiting this also shows that a rejected write doesn't reach the caller.
  await setAppearancePreference("light");
  await expect(loadAppearancePreference()).resolves.toBe("light");
});

test("the system's own views follow the choice", async () => {
  const override = vi.spyOn(deviceColorScheme, "override");
  await setAppearancePreference("dark");
  await setAppearancePreference("system");
  // "system" is passed on as "auto". The spy is set after the reset in `beforeEach`, so that call
  // isn't counted.
  expect(override.mock.calls).toEqual([["dark"], ["auto"]]);
});

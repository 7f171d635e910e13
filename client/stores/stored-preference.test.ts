/*
 * Checks one device setting through its life: default, load, choice, failing storage and the start
 * of the app. Every preference made here shares one storage key but has its own state in memory.
 * The last test must stay last, because `loadStoredPreferences` marks the app as started for the
 * whole module, and from then on each new preference loads itself.
 */
import { expect, test, vi } from "vitest";
import { secureStore } from "#platform/device/secure-store.ts";
import { createStoredPreference, loadStoredPreferences } from "./stored-preference.ts";

const create = () =>
  createStoredPreference("name", "key", (stored) =>
    stored?.trim().toLowerCase() === "on" ? "on" : "off",
  );

test("a choice holds at once, and at the next start", async () => {
  const preference = create();
  const seen: string[] = [];
  preference.subscribe(() => seen.push(preference.current()));
  expect([preference.current(), await preference.load()]).toEqual(["off", "off"]);
  const writes = [preference.set("off"), preference.set("on")];
  expect(preference.current()).toBe("on");
  await Promise.all(writes);
  // One for the load and one for each choice: listeners hear even of a value that stays the same.
  expect(seen).toEqual(["off", "off", "on"]);
  // A new preference starts at "off", so "on" can only have come from storage.
  expect(await create().load()).toBe("on");
});

test("a choice made while the stored one is being read is the newer one", async () => {
  const preference = create();
  await preference.set("off");
  const loading = preference.load();
  // Cancels the turn that the load took, so what it read is dropped.
  void preference.set("on");
  expect(await loading).toBe("on");
});

test("storage that fails leaves the choice alone", async ({ onTestFinished }) => {
  onTestFinished(() => void vi.restoreAllMocks());
  vi.spyOn(secureStore, "write").mockRejectedValue(new Error("full"));
  vi.spyOn(secureStore, "read").mockRejectedValue(new Error("locked"));
  const preference = create();
  const onRefused = vi.fn<() => void>();
  expect([await preference.set("on", onRefused), await preference.load()]).toEqual(["on", "on"]);
  expect(onRefused).toHaveBeenCalledOnce();
});

test("the start reads each setting, and one whose code comes later is read then", async () => {
  await secureStore.write("key", "on");
  const settings = [create(), create()];
  await Promise.all(loadStoredPreferences().map(({ loading }) => loading));
  // Made after the start, it begins its own load, which nobody hands out; hence the wait below.
  settings.push(create());
  await vi.waitFor(() =>
    expect(settings.map(({ current }) => current())).toEqual(["on", "on", "on"]),
  );
});

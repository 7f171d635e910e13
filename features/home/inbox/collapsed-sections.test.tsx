/*
 * Checks that collapsed sections outlast the hook that changed them, belong to one person at a
 * time, and survive odd stored text. Each `open` mounts a new hook, so what it shows comes from
 * the device's store.
 */
import { act, renderHook, waitFor } from "@testing-library/react";
import { expect, test } from "vitest";
import { secureStore } from "#platform/device/secure-store.ts";
import { COLLAPSED_SECTIONS_KEY, useCollapsedSections } from "./collapsed-sections.ts";

async function open(userId: string) {
  const { result } = renderHook(() => useCollapsedSections(userId));
  await waitFor(() => expect(result.current.loaded).toBe(true));
  return result;
}

test("each person finds their own sections, and the device keeps the last one's", async () => {
  const ada = await open("ada");
  act(() => ada.current.toggleCollapsed("s:pinned"));
  act(() => ada.current.toggleCollapsed("s:unassigned"));
  act(() => ada.current.toggleCollapsed("s:pinned"));
  // The second press on "s:pinned" took it out again. The read sees all three saves because it
  // queues behind them.
  expect([...(await open("ada")).current.collapsed]).toEqual(["s:unassigned"]);

  const milo = await open("milo");
  expect(milo.current.collapsed.size).toBe(0);
  act(() => milo.current.toggleCollapsed("s:pinned"));
  // Milo's record has replaced Ada's, as both are written under the same key.
  expect((await open("ada")).current.collapsed.size).toBe(0);
});

// The first three fail as a whole: no JSON, no person, no list. In the last one the list is usable
// and just the number is dropped.
test.each([
  ["nonsense", []],
  ['{"keys":["a"]}', []],
  ['{"userId":"ada","keys":"a"}', []],
  ['{"userId":"ada","keys":["a",1]}', ["a"]],
])("what is stored as %s collapses %j", async (stored, keys) => {
  await secureStore.write(COLLAPSED_SECTIONS_KEY, stored);
  expect([...(await open("ada")).current.collapsed]).toEqual(keys);
});

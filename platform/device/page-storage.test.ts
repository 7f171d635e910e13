/*
 * Tests that a page storage goes on working when the browser's `localStorage` refuses, either
 * altogether or for writing only.
 */
import { expect, test, vi } from "vitest";
import { openPageStorage } from "./page-storage.ts";

function refuse(): never {
  throw new DOMException("The operation is refused.");
}

test("where site data is blocked, what is stored lasts as long as the page", ({
  onTestFinished,
}) => {
  // The getter itself throws, so merely touching `localStorage` fails, and the value can only come
  // from memory.
  const blocked = vi.spyOn(globalThis, "localStorage", "get").mockImplementation(refuse);
  onTestFinished(() => blocked.mockRestore());
  const storage = openPageStorage("localStorage");
  storage.setItem("key", "value");
  expect(storage.getItem("key")).toBe("value");
  storage.removeItem("key");
  expect(storage.getItem("key")).toBeNull();
});

test("what a full storage refuses lasts as long as the page, and leaves no older value behind", ({
  onTestFinished,
}) => {
  localStorage.setItem("key", "old");
  // Only `setItem` refuses. Removing still works, so the "old" value can and must go.
  const full = vi.spyOn(localStorage, "setItem").mockImplementation(refuse);
  onTestFinished(() => full.mockRestore());
  const storage = openPageStorage("localStorage");
  storage.setItem("key", "new");
  expect([storage.getItem("key"), localStorage.getItem("key")]).toEqual(["new", null]);
  full.mockRestore();
  // The same storage object has to write through again once there is room.
  storage.setItem("key", "newer");
  expect([storage.getItem("key"), localStorage.getItem("key")]).toEqual(["newer", "newer"]);
});

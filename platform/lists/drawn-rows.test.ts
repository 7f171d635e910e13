import { expect, test } from "vitest";
import { drawnCount, drawRows, firstRows } from "./drawn-rows.web.ts";

const keyOf = (item: string) => item;
/** Newest first. */
const thread = (newest: number, oldest = 1) =>
  Array.from({ length: newest - oldest + 1 }, (_, index) => `message ${newest - index}`);
const oldestDrawn = (items: string[], rows = firstRows) =>
  items.slice(0, drawnCount(items, keyOf, rows)).at(-1);

test("new messages push no row out, and a thread that is loaded anew keeps them too", () => {
  const items = thread(100);
  const rows = drawRows(items, keyOf, firstRows, 40);
  expect(oldestDrawn(items, rows)).toBe("message 61");
  expect(oldestDrawn(thread(150), rows)).toBe("message 61");
  expect(oldestDrawn(thread(150).with(88, "gone"), rows)).toBe("message 61");
});

test("a reader who has reached the top sees some of the older rows as they come", () => {
  const items = thread(100, 71);
  const all = drawRows(items, keyOf, firstRows, 99);
  expect(drawRows(items, keyOf, all, 100)).toBe(all);
  expect(oldestDrawn(thread(100, 41), all)).toBe("message 68");
});

test("a thread begins with a screenful, however it comes in", () => {
  expect(oldestDrawn(thread(30))).toBe("message 23");
  const empty = drawRows<string>([], keyOf, firstRows, 13);
  expect(oldestDrawn(thread(30), empty)).toBe("message 23");
});

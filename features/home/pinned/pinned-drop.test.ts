/*
 * Checks where a dragged tile lands and when a drag counts as a long press.
 */
import { expect, test } from "vitest";
import { isPinnedLongPress, type PinnedDrag, pinnedDropIndex } from "./pinned-drop.ts";

const still = { index: 0, translationX: 0, translationY: 0 };
const grid = { tileWidth: 100, tileHeight: 120, count: 3, rtl: false };

// For the second line, the middle of tile 0 moves from (50, 60) to (150, 180): column 1 of row 1,
// hence 1 × 3 + 1 = 4.
test.each<[string, Partial<PinnedDrag>, number]>([
  ["stays", {}, 0],
  ["one to the right", { translationX: 100 }, 1],
  ["one to the left, where that is onwards", { translationX: -100, rtl: true }, 1],
  ["out at the side", { translationX: 900 }, 2],
  ["out at the top", { index: 2, translationY: -500 }, 2],
  ["below the last one that can be moved", { translationY: 500 }, 2],
  ["to the second line", { translationX: 100, translationY: 120, count: 9 }, 4],
  ["not measured yet", { index: 1, translationX: 100, tileHeight: 0 }, 1],
])("a tile dragged: %s", (_case, drag, place) => {
  expect(pinnedDropIndex({ ...grid, ...still, ...drag })).toBe(place);
});

// The first distance is about 11.3; the limit of 12 is itself excluded.
test("a hand is never quite still", () => {
  expect(isPinnedLongPress(8, -8)).toBe(true);
  expect(isPinnedLongPress(12, 0)).toBe(false);
});

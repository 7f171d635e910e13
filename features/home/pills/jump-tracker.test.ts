/*
 * Checks the geometry functions by themselves, and then the tracker, driven through the same calls
 * a list would make. No list is rendered: rows are 90 high, the view is 600 high, and `scrollTo`
 * just records the offsets it is asked for. The view therefore doesn't follow a jump, and a test
 * that needs another scroll position has to report it through `onView`.
 */
import { afterEach, expect, test, vi } from "vitest";
import { offscreenUnreads, visibleRange } from "./jump-geometry.ts";
import { createJumpTracker } from "./jump-tracker.ts";

// Runs after failed tests too, so a faked clock can't leak into the next one.
afterEach(() => void vi.useRealTimers());

const row = (index: number) => ({ y: index * 90, height: 90 });
const keys = Array.from({ length: 100 }, (_, index) => `k${index}`);

// In the second case the band is 60 to 225. Row 0 shows 30 of its 90 and is out, row 2 shows
// exactly 45 and is in. The tall item shows 300 of 900, so the range is empty and stands before
// row 1, the first that starts below the top.
test.each([
  ["nothing measured", [undefined], 0, 300, undefined],
  ["a third is out, half is in", [0, 1, 2, 3].map(row), 60, 225, { first: 1, last: 2 }],
  ["a very tall item", [{ y: 0, height: 900 }, row(10)], 100, 400, { first: 1, last: 0 }],
  ["all above", [row(0), undefined], 500, 900, { first: 2, last: 1 }],
])("the visible range with %s", (_, layouts, top, bottom, range) => {
  expect(visibleRange(layouts, { top, bottom })).toEqual(range);
});

test("a pill sums its side up, and leads to a waiting bot before a nearer unread chat", () => {
  const signals = [0, 1, 1, 1, 0, 3, 1].map((unread, index) => ({
    unread,
    attention: Number(index === 0),
  }));
  // Above, the bot at index 0 wins though rows 1 and 2 are nearer. Below, index 4 has nothing
  // unread, so the pill leads to 5 and counts 3 + 1.
  expect(offscreenUnreads(signals, { first: 3, last: 3 })).toEqual({
    above: { kind: "attention", count: 1, index: 0 },
    below: { kind: "unread", count: 4, index: 5 },
  });
});

/**
 * All 100 keys are listed, but the content ends at the last measured row, as in a list that is
 * still rendering.
 */
function trackedList(measured: number) {
  const offsets: number[] = [];
  const scrollTo = (offset: number) => void offsets.push(offset);
  const list = { keys, topInset: 0, bottomInset: 0, scrollTo };
  const tracker = createJumpTracker(list);
  tracker.onView({ viewportHeight: 600, contentHeight: measured * 90 });
  tracker.onCells(keys.slice(0, measured).map((key, index) => [key, row(index)]));
  return { tracker, list, offsets };
}

// The 54 is the pill's height of 38 with a gap of 8 on either side. Row 99 is the last and rests
// at the bottom edge without it; row 1 would come out at −366 and is held at 0.
test.each([
  ["below", 50, 4500 - 54],
  ["below", 99, 9000 - 600],
  ["above", 50, 4590 - 600 + 54],
  ["above", 1, 0],
] as const)("a jump %s to row %i ends at %i", (direction, index, offset) => {
  const { tracker, offsets } = trackedList(100);
  tracker.jump(direction, index);
  expect(offsets).toEqual([offset]);
});

test("a jump goes on as the list grows, and is aimed again until the list has settled", () => {
  vi.useFakeTimers();
  const { tracker, offsets } = trackedList(12);
  tracker.jump("below", 50);
  tracker.onContentHeight(3000);
  tracker.onCells([["k50", { y: 4400, height: 90 }]]);
  vi.advanceTimersByTime(60_000); // nothing below the row is there yet, on a busy machine
  tracker.onContentHeight(5500);
  // The landing opened a window of 600 ms. At 500 the row's new place is aimed at and the window
  // moves on to 1100, so the growth at 1200 ends the jump without a scroll.
  vi.advanceTimersByTime(500);
  tracker.onCells([["k50", { y: 4300, height: 90 }]]);
  vi.advanceTimersByTime(700);
  tracker.onContentHeight(6000);
  expect(offsets).toEqual([4500, 4500, 4400, 4400, 4300].map((y) => y - 54));
});

test("a jump to one of the last rows that are there yet goes on as the list grows", () => {
  // Row 50 is measured, but content of 4680 lets the list scroll to 4080 at the furthest, short of
  // 4446.
  const { tracker, offsets } = trackedList(52);
  tracker.jump("below", 50);
  tracker.onContentHeight(9000);
  expect(offsets).toEqual([4500 - 54, 4500 - 54]);
});

test("a drag ends a jump, a pull hides the pills, and a row that has moved is forgotten", () => {
  const { tracker, list, offsets } = trackedList(12);
  tracker.jump("below", 50);
  tracker.stopJump();
  tracker.onCells([["k50", row(50)]]);
  expect(offsets).toHaveLength(1);

  tracker.onView({ offset: -20 });
  expect(tracker.range.read()).toBeUndefined();
  tracker.onView({ offset: 0 });
  // The swap changes the index of both keys, so both measured places are dropped. Row 0 then
  // counts as unmeasured and the range starts at 1.
  tracker.update({ ...list, keys: keys.with(0, "k50").with(50, "k0") });
  expect(tracker.range.read()).toEqual({ first: 1, last: 6 });
});

test("a row that is sought comes into view once it is listed, unless the reader scrolls first", () => {
  const { tracker, list, offsets } = trackedList(100);
  tracker.seek("k3");
  expect(offsets).toEqual([]); // it is in view
  tracker.seek("new");
  tracker.onView({ offset: 90 });
  expect(offsets).toEqual([]);
  tracker.update({ ...list, keys: [...keys, "new"] });
  expect(offsets).toHaveLength(1);

  // `stopJump` forgets a sought row as well as a pending jump.
  tracker.seek("newer");
  tracker.stopJump();
  tracker.update({ ...list, keys: [...keys, "new", "newer"] });
  expect(offsets).toHaveLength(1);
});

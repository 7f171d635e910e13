/*
 * Checks the estimated column widths, the sharing of spare room and which columns count as
 * visible.
 */
import { expect, test } from "vitest";
import { contentColumnWidths, filledWidths, visibleColumns } from "./column-widths.ts";
import { tree } from "./parse/nodes.ts";
import { markdown } from "./parse/parser.ts";

test("columns are as wide as their longest text, within limits, and a header's text is wider", () => {
  const text =
    "| a | Headline | b |\n|--|--|--|\n| b | x | a sentence that is far too long for it |";
  const [table] = tree(markdown.parse(text, {}));
  // "Headline": 0.72 + 5 x 0.6 + 2 x 0.35 em
  expect(contentColumnWidths(table!)).toEqual([64, Math.ceil(4.42 * 14 * 1.08 * 1.15 + 16), 220]);
});

test("columns that leave room fill the view exactly", () => {
  // 301 - 228 leaves 73: each column gets 24, and the last one also the 1 left over. Below, 100 is
  // less than 128, so the widths stay.
  expect(filledWidths([64, 64, 100], 301)).toEqual([88, 88, 125]);
  expect(filledWidths([64, 64], 100)).toEqual([64, 64]);
});

// At offset 91 the first column still shows 9 points, at 92 only 8, which no longer counts.
test.each([
  [0, 0, [true, false, false]],
  [150, 0, [true, true, false]],
  [150, 91, [true, true, true]],
  [150, 92, [false, true, true]],
])("in a view of %i at offset %i, the visible columns are %j", (viewport, scrollX, visible) => {
  expect(visibleColumns([100, 100, 100], viewport, scrollX)).toEqual(visible);
});

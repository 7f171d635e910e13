import { expect, test } from "vitest";
import { afterMoving, type PlacedRow, rowsToBringBack, stretchesOf } from "./far-rows.ts";

const keyOf = (item: string) => item;
const placed = (key: string, top: number, isAway: boolean): PlacedRow => ({
  key,
  top,
  height: 100,
  isAway,
});

test("neighbours that are put away leave one space, as high as they were", () => {
  const items = ["a", "b", "c", "d"];
  const moved = ["a", "b", "d"].map((key) => placed(key, 0, false));
  const far = afterMoving(new Map(), moved, stretchesOf(items, keyOf, new Map()));
  const stretches = stretchesOf(items, keyOf, far);
  expect(stretches).toMatchObject([{ height: 200 }, { item: "c" }, { height: 100 }]);

  // The list has lost "d" meanwhile.
  const back = afterMoving(far, [placed("b", 0, true)], stretches.slice(0, 2));
  expect(stretchesOf(items, keyOf, back).slice(1)).toEqual([
    { key: "b", item: "b" },
    { key: "c", item: "c" },
    { key: "d", item: "d" },
  ]);
});

test.each([
  ["all that are in view", [-300, -50, 50, 400, 700], [-50, 50, 400]],
  ["else the nearest", [-900, 700, 800], [700]],
  ["none that is out of reach", [-2200, 2600], []],
])("what comes back in a view of 500: %s", (_, tops, back) => {
  const rows = tops.map((top) => placed(`${top}`, top, true));
  expect(rowsToBringBack(rows, 500).map(({ top }) => top)).toEqual(back);
});

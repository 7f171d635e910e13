/*
 * Checks the placement arithmetic alone, without drawing anything.
 */
import { expect, test } from "vitest";
import { messageMenuPlacement } from "./message-menu.ts";

const insets = { top: 24, bottom: 16, left: 0, right: 0 };
const phone = { width: 400, height: 800, insets, maxWidth: 340 };

// On this phone the menu is 340 wide, so x 200 gives left 30, and a third of 300 above y 400 gives
// top 300. Near the bottom the limit is 800 − 16 − 12 = 772, hence 472.
test.each([
  ["covers the point", { ...phone, anchor: { x: 200, y: 400 }, measuredHeight: 300 }, [30, 300]],
  ["stays inside", { ...phone, anchor: { x: 20, y: 780 }, measuredHeight: 300 }, [12, 472]],
  ["is unmeasured", { ...phone, anchor: { x: 200, y: 400 }, measuredHeight: 0 }, [30, 400]],
  [
    "is taller than the window",
    { ...phone, height: 300, anchor: { x: 200, y: 100 }, measuredHeight: 600 },
    [30, 36],
  ],
])("the menu %s", (_case, space, [left, top]) => {
  expect(messageMenuPlacement(space)).toMatchObject({ left, top });
});

test("the menu is never wider or higher than the window allows", () => {
  const space = { ...phone, anchor: { x: 0, y: 0 }, measuredHeight: 0 };
  expect(messageMenuPlacement({ ...space, width: 300 })).toMatchObject({
    left: 12,
    menuWidth: 276,
  });
  // 300 less insets of 40 and margins of 24 leaves 236; a width of 10 would turn negative and
  // stops at 0.
  expect(messageMenuPlacement({ ...space, height: 300 }).maxHeight).toBe(236);
  expect(messageMenuPlacement({ ...space, width: 10 }).menuWidth).toBe(0);
});

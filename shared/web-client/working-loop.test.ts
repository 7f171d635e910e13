/*
 * Checks the durations and mid-loop poses of seeds, including negative and fractional ones.
 */
import { expect, test } from "vitest";
import { workingAvatarDuration, workingAvatarFrame } from "./working-loop.ts";

// Seeds -3 and 2.5 match no case and no index, so they get the default motions and 1800.
test.each([
  [0, 1800, { translationY: -3, scaleX: 0.98, eyeOffsetY: -2 }],
  [17, 1350, { rotation: 5, eyeOffsetX: -7 }],
  [-3, 1800, { rotation: 5, eyeOffsetY: 3 }],
  [2.5, 1800, { rotation: 5, eyeOffsetY: 3 }],
])("the loop of seed %f takes %i ms, and its middle is %j", (seed, duration, middle) => {
  expect(workingAvatarDuration(seed)).toBe(duration);
  // At progress 0.5 the swing is at its full 1. Fields that a row leaves out aren't compared.
  expect(workingAvatarFrame(seed, 0.5)).toMatchObject(middle);
});

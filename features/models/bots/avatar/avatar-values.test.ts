/*
 * Runs sample values through both readers and both writers and compares the four results as one
 * list.
 */
import { expect, test } from "vitest";
import { avatarColor, avatarShape, withAvatarColor, withAvatarShape } from "./avatar-values.ts";

// The row "::shape_9" reads as shape 1, and a new colour then carries 1 along, not the 9 that was
// written.
test.each([
  // value, its colour, its shape, the value with another colour, and with shape 5
  ["#3B82F6", "#3B82F6", null, "#F2622A", "#3B82F6::shape_5"],
  ["#3B82F6::shape_0", "#3B82F6", 0, "#F2622A::shape_0", "#3B82F6::shape_5"],
  ["::shape_9", "#F97316", 1, "#F2622A::shape_1", "#F97316::shape_5"],
  ["data:image/png;base64,AAAA", "#3EC5A8", null, "#F2622A", "#3EC5A8::shape_5"],
  ["teal", "#3EC5A8", null, "#F2622A", "#3EC5A8::shape_5"],
])("one part of %s changes without the other", (value, ...expected) => {
  expect([
    avatarColor(value),
    avatarShape(value),
    withAvatarColor(value, "#F2622A"),
    withAvatarShape(value, 5),
  ]).toEqual(expected);
});

/*
 * Checks the strict validator and the lenient parser on the same values, to show where they part:
 * a value can be refused and still parse to something drawable.
 */
import { expect, test } from "vitest";
import { isBotAvatarValue, parseBotAvatarValue } from "./avatar-value.ts";

// Shape 12 becomes 4, the remainder by 8 shapes; twenty nines exceed the safe integers and fall
// back to 0.
test.each([
  ["#abc", true, { kind: "color", color: "#abc" }],
  ["#ABCD", false, { kind: "other", raw: "#ABCD" }],
  ["#ABCDEF::shape_12", true, { kind: "shape", color: "#ABCDEF", shapeIndex: 4 }],
  ["#abc::shape_", false, { kind: "shape", color: "#abc", shapeIndex: 0 }],
  ["#abc::shape_2::shape_5", false, { kind: "shape", color: "#abc", shapeIndex: 2 }],
  ["::shape_5", false, { kind: "shape", color: "#F97316", shapeIndex: 5 }],
  [`#abc::shape_${"9".repeat(20)}`, true, { kind: "shape", color: "#abc", shapeIndex: 0 }],
  ["data:image/png;base64,AA==", true, { kind: "image", imageUrl: "data:image/png;base64,AA==" }],
  [
    "data:image/svg+xml;base64,AA",
    false,
    { kind: "image", imageUrl: "data:image/svg+xml;base64,AA" },
  ],
])("%s", (value, valid, parsed) => {
  expect(isBotAvatarValue(value)).toBe(valid);
  expect(parseBotAvatarValue(value)).toEqual(parsed);
});

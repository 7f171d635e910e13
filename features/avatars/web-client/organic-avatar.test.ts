/*
 * Checks how a stored avatar value turns into a shape and colors, and that outlines and eye paths
 * keep the form that drawing relies on.
 */
import { expect, test } from "vitest";
import {
  organicEyeColor,
  parseOrganicShapeIndex,
  withOrganicShape,
} from "../library/organic-value.ts";
import { resolveOrganicAvatar } from "./organic-avatar.ts";
import { buildOrganicEyePath } from "./organic-eye.ts";
import { ORGANIC_SHAPE_PATHS, ORGANIC_SHAPES } from "./organic-shapes.ts";

// Indexes wrap around 8 shapes, so 11 gives 3. A suffix that can't be read gives 0, and without a
// suffix the identity decides.
test.each([
  ["#FF2D79::shape_3", "", 3],
  ["x::shape_11", "", 3],
  ["x::shape_", "", 0],
  ["x::shape_-1", "", 0],
  ["::shape_9007199254740991", "", 7],
  ["::shape_9007199254740992", "", 0],
  ["x::shape_2::shape_5", "", 2],
  [undefined, "", 6],
  ["#abc", "abc", 3],
])("the value %s of %j has shape %i", (value, identity, index) => {
  expect(parseOrganicShapeIndex(value, identity)).toBe(index);
});

test("a value gives the colors, also when it holds none", () => {
  const white = resolveOrganicAvatar("#FFFFFF::shape_7");
  expect(white).toMatchObject({ shape: { id: "pumpkin" }, color: "#FFFFFF", eyeColor: "#1C1C1E" });
  const named = resolveOrganicAvatar("violet::shape_2");
  expect(named).toMatchObject({ shape: { id: "teardrop" }, color: "#FF2D79" });
  // A photo's value holds neither shape nor color: the identity gives 3, as it does for #abc
  // above, and the body gets the default color.
  const photo = resolveOrganicAvatar("data:image/png;base64,AA", "abc");
  expect(photo).toMatchObject({ kind: "image", shapeIndex: 3, color: "#FF2D79" });
});

// For grays the switch lies between B7 and B8. The word white can't be read as a color, so it gets
// the eyes of the default color.
test.each([
  ["FFF", "#1C1C1E"],
  ["#B8B8B8", "#1C1C1E"],
  ["#B7B7B7", "#FFFFFF"],
  ["#EAB308", "#FFFFFF"],
  ["white", "#FFFFFF"],
])("eyes on %s are %s", (color, eyes) => {
  expect(organicEyeColor(color)).toBe(eyes);
});

test("a bot's shape can be changed", () => {
  expect(withOrganicShape(undefined, -1)).toBe("#FF2D79::shape_7");
  expect(withOrganicShape("#abc::shape_2", 10)).toBe("#abc::shape_2");
  expect(withOrganicShape("#abc", 2.9)).toBe("#abc::shape_2");
});

// Point 14 of 56 is a quarter of the way round, so it must lie on the right. OrganicMotion pairs
// points by index and counts its angles from the top.
test("every body begins at its top and runs clockwise", () => {
  expect(ORGANIC_SHAPE_PATHS[0]).toMatch(/^M 100\.27 34\.02 C /);
  for (const { points } of ORGANIC_SHAPES) {
    expect(points).toHaveLength(56);
    expect(Math.abs(points[0]!.x - 100)).toBeLessThan(0.3);
    expect(points[0]!.y).toBeLessThan(55);
    expect(points[14]!.x).toBeGreaterThan(130);
  }
});

test("eyes close and smile", () => {
  expect(buildOrganicEyePath(0, 0)).toMatch(
    /^M 0\.00 -13\.86 C 3\.46 -13\.86, 6\.09 -11\.13, 6\.09 -7\.14 C /,
  );
  // Shut eyes keep 0.08 of their height: 13.2 * 0.08 * 1.05 gives 1.11.
  expect(buildOrganicEyePath(0, 0, 0, 0)).toMatch(/^M 0\.00 -1\.11 C .* 7\.00 -0\.57 C /);
  expect(buildOrganicEyePath(0, 0, 1)).toMatch(/^M 0\.00 -11\.34 C .* 13\.23 1\.26 C /);
});

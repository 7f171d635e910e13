/*
 * Pins the avatar outlines to literal values: which shape a number picks, and which seed and path
 * a blob gets. The values are spelled out, so a change to the hashing or the rounding fails here
 * even where the drawing still looks fine.
 */
import { expect, test } from "vitest";
import {
  avatarIdentitySeed,
  ORGANIC_AVATAR_LOOKS,
  organicAvatarPath,
  organicAvatarSampleIdentity,
} from "./blob.ts";
import { SHIPPED_BOT_AVATAR_SHAPES, shippedBotAvatarShapePath } from "./shapes.ts";

// Numbers wrap at eight, so 8 is 0 again and -1 is 7. Fractions are cut towards zero: rounding
// -0.5 down would give -1, the cloud.
test.each([
  [0, "hex"],
  [7, "cloud"],
  [8, "hex"],
  [-1, "cloud"],
  [3.7, "tablet"],
  [-0.5, "hex"],
  [Infinity, "hex"],
  [undefined, "hex"],
] as const)("shape %s is the %s", (number, key) => {
  expect(shippedBotAvatarShapePath(number)).toBe(SHIPPED_BOT_AVATAR_SHAPES[key]);
});

test("a blob follows from the identity as on the other clients", () => {
  expect(avatarIdentitySeed("abc")).toBe(96354);
  expect(avatarIdentitySeed("#8B5CF6")).toBe(1631279157);
  expect(organicAvatarPath(0)).toMatch(/^M-46 20\.24C-46\.73 19\.76 -47\.4 19\.26 -48 18\.71C/);
  const segments = Array.from(
    { length: 10 },
    (_, seed) => organicAvatarPath(seed).split("C").length - 1,
  );
  expect(segments).toEqual([88, 56, 52, 80, 72, 64, 56, 56, 48, 56]);
});

test("each look has a sample", () => {
  expect(ORGANIC_AVATAR_LOOKS).toEqual([0, 1, 2, 3, 4, 5, 7, 9]);
  expect(organicAvatarSampleIdentity(3)).toBe("look-3-7");
  expect(organicAvatarSampleIdentity(7)).toBe("look-7-9");
  expect(() => organicAvatarSampleIdentity(10)).toThrow(RangeError);
});

import { expect, test } from "vitest";
import { fitImageSize, isInlineImageMimeType } from "./image-fit.ts";

test.each([
  [4000, 3000, 400, 300],
  [100, 50, 100, 50],
  [0, 0, 1, 1],
  [1, 9000, 1, 400],
])("%i × %i fits 400 × 400 as %i × %i", (width, height, fitWidth, fitHeight) => {
  expect(fitImageSize({ width, height }, 400, 400)).toEqual({ width: fitWidth, height: fitHeight });
});

test("any image but an SVG is shown in its message", () => {
  const types = ["IMAGE/PNG; x=1", "image/svg+xml ;charset=utf-8", "text/html", undefined];
  expect(types.map(isInlineImageMimeType)).toEqual([true, false, false, false]);
});

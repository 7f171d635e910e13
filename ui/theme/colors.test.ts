import { expect, test } from "vitest";
import { withAlpha } from "../controls/press.ts";
import { translucentColor, transparentColor } from "./colors.ts";
import { darkTokens, lightTokens } from "./tokens.ts";

/** One that is written in a way that these don't read stays as it is, and covers what it lies on. */
test("every colour of the app can be made fainter", () => {
  for (const color of [...Object.values(darkTokens), ...Object.values(lightTokens)]) {
    const fainter = translucentColor(color, 0);
    expect([color, fainter]).toEqual([color, expect.stringMatching(/^rgba\(\d+, \d+, \d+, 0\)$/)]);
    expect([withAlpha(color, 0), transparentColor(color)]).toEqual([fainter, fainter]);
  }
  expect(translucentColor("#14FF0080", 1)).toBe("rgba(20, 255, 0, 1)");
});

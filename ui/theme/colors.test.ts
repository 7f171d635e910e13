import { expect, test } from "vitest";
import { withAlpha } from "../controls/press.ts";
import { translucentColor, transparentColor } from "./colors.ts";

test.each([
  ["#abc", 0.5, "rgba(170, 187, 204, 0.5)"],
  [" #14141480 ", 1, "rgba(20, 20, 20, 1)"],
  ["rgb(50% 0% 100% / 0.5)", 1, "rgba(128, 0, 255, 1)"],
  ["rgb(10.5, 20, 30)", 0.2, "rgba(11, 20, 30, 0.2)"],
  ["rgb(1 2, 3)", 1, "rgb(1 2, 3)"],
  [" red ", 0.5, " red "],
])("%j at alpha %d is %s", (color, alpha, expected) => {
  expect(translucentColor(color, alpha)).toBe(expected);
});

test("a fade to nothing keeps its hue where it has one", () => {
  expect(transparentColor(" #141414 ")).toBe("rgba(20, 20, 20, 0)");
  expect(transparentColor("hsl(0 0% 0%)")).toBe("transparent");
});

test.each([
  ["#FFFFFF99", "rgba(255, 255, 255, 0.2)"],
  ["rgb(1.5, 2, 3)", "rgba(1.5, 2, 3, 0.2)"],
  ["rgba(0, 0, 0, 0.28)", "rgba(0, 0, 0, 0.2)"],
  ["#abcd", "#abcd"],
  ["rgb(1 2 3)", "rgb(1 2 3)"],
  ["rgb(50%, 0%, 0%)", "rgb(50%, 0%, 0%)"],
])("the ripple's colour of %s is %s", (color, expected) => {
  expect(withAlpha(color, 0.2)).toBe(expected);
});

/*
 * Checks the order and number of lines in the generated style sheet.
 */
import { expect, test } from "vitest";
import { renderTokensCss } from "./web-tokens.ts";

test("the web client's style sheet: dark by default, each block 43 colours and the radius", () => {
  const lines = renderTokensCss().split("\n");
  expect(lines.slice(2, 6)).toEqual([
    ":root,",
    '[data-theme="dark"] {',
    "  color-scheme: dark;",
    "  --background: #161616;",
  ]);
  // Two blocks of 43 colours and one radius each: 2 × 44 = 88.
  expect(lines.filter((line) => line.startsWith("  --"))).toHaveLength(88);
  // The last two lines, the closing brace and the empty one, are left out.
  expect(lines.slice(-6, -2)).toEqual([
    "  --scrollbar-hover: #1c1c1c85;",
    "  --primary-hover: #363636;",
    "  --primary-disabled: #1c1c1c26;",
    "  --radius: 0.75rem;",
  ]);
});

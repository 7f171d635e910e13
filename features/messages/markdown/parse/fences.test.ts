/*
 * Checks which fences count as open, and which code blocks are found in a text.
 */
import { expect, test } from "vitest";
import { closeUnterminatedFence } from "./fences.ts";
import { markdownCodeBlocks } from "./parser.ts";

// A fence is closed only by the same character, at least as long, with nothing but blanks behind
// it.
test.each([
  ["````js\n```\ncode", "````js\n```\ncode\n````"],
  ["~~~\n```\n~~~ x", "~~~\n```\n~~~ x\n~~~"],
  ["```\ncode\n`````  \nend", "```\ncode\n`````  \nend"],
  ["    ```\ncode", "    ```\ncode"],
])("%j ends as %j", (text, closed) => {
  expect(closeUnterminatedFence(text)).toBe(closed);
});

test("code blocks come in order, nested ones too, blank ones not", () => {
  const text = "```js\none\n\n```\n\n> - ~~~\n>   two\n\n    three\n\n```\n \n```";
  expect(markdownCodeBlocks(text)).toEqual(["one\n", "two", "three"]);
});

/*
 * Checks that an untouched heading counts as empty only in MEMORY.md, and that the smallest
 * departure from it, such as one missing newline, counts as content.
 */
import { expect, test } from "vitest";
import { initialBotMemory, isEmptyBotMemory } from "./memory-index.ts";

test.each([
  ["MEMORY.md", initialBotMemory("Ada"), true],
  ["notes.md", initialBotMemory("Ada"), false],
  ["notes.md", " \n ", true],
  ["MEMORY.md", "# \n\n", true],
  ["MEMORY.md", "#Ada\n\n", false],
  ["MEMORY.md", "# Ada\n", false],
  ["MEMORY.md", "# Ada\r\n\r\n", false],
  ["MEMORY.md", "# Ada\n\nLikes tea", false],
])("%s holding %j", (path, content, empty) => {
  expect(isEmptyBotMemory({ path, content })).toBe(empty);
});

/*
 * Covers the tool list, the strict schema for a new list of disabled tools and the lenient reading
 * of a stored one.
 */
import { expect, test } from "vitest";
import {
  BUILTIN_TOOL_NAMES,
  DisabledBuiltinToolsSchema,
  disabledBuiltinToolSet,
} from "./built-in-tools.ts";

test("the list of tools is complete", () => {
  // Counts distinct names, so the number must change with each tool added or removed.
  expect(new Set(BUILTIN_TOOL_NAMES).size).toBe(86);
});

test("disabled tools are trimmed, and repeats dropped", () => {
  expect(DisabledBuiltinToolsSchema.parse([" shell ", "remember", "shell"])).toEqual([
    "shell",
    "remember",
  ]);
  // The limit applies before repeats are dropped, so 87 copies of one name are too many.
  expect(DisabledBuiltinToolsSchema.safeParse(Array(87).fill("shell")).success).toBe(false);
});

test("an unknown tool is named at its place", () => {
  expect(DisabledBuiltinToolsSchema.safeParse(["shell", " Shell "]).error?.issues).toMatchObject([
    { path: [1], message: "Unknown built-in tool: Shell" },
  ]);
});

test("a stored list may hold tools that are gone", () => {
  expect(disabledBuiltinToolSet([" shell", "gone"])).toEqual(new Set(["shell"]));
  expect(disabledBuiltinToolSet()).toEqual(new Set());
});

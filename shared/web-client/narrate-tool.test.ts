/*
 * Checks known tools, unknown but pronounceable ones, and names that give nothing: an error,
 * Chinese characters and a blank.
 */
import { expect, test } from "vitest";
import { narrateTool } from "./narrate-tool.ts";

test.each([
  ["mcp__files__read_file", "reading a file"],
  ["mcp__files__create_issue", "running create_issue"],
  ["Error: boom", undefined],
  ["查找", undefined],
  [" ", undefined],
])("the tool %j is told as %j", (tool, phrase) => expect(narrateTool(tool)).toBe(phrase));

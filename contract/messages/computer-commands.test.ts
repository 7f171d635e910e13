/*
 * Checks which reports survive the fold, and in what order, from lists written as short codes.
 */
import { expect, test } from "vitest";
import type { ComputerCommand } from "./computer-commands.ts";
import { foldComputerCommands } from "./computer-commands.ts";

/**
 * The first letter is the command's id and a closing "!" marks it done, so "a2!" is the finished
 * report of command "a".
 */
const report = (text: string): ComputerCommand => ({
  executionId: text.slice(0, 1),
  kind: "shell",
  command: "ls",
  cwd: "/",
  status: text.endsWith("!") ? "done" : "running",
  exitCode: null,
  output: text,
});

test.each([
  [["a1", "a2!", "a3"], ["a2!"]],
  [
    ["a1", "b1", "a2!"],
    ["a2!", "b1"],
  ],
  [["a1", "a2"], ["a2"]],
  [["a1!", "a2!"], ["a2!"]],
  [[], []],
])("%j leave %j", (reports, kept) => {
  expect(foldComputerCommands(reports.map(report)).map(({ output }) => output)).toEqual(kept);
});

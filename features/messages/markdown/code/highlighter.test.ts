/*
 * Runs the real highlighter on short samples to check language names, nested grammars and tokens
 * over several lines, then on costly input to check that it gives up in time.
 */
import { expect, test } from "vitest";
import { highlight } from "./highlighter.ts";

/**
 * With `Infinity` the time never runs out, so the empty array is there for the type.
 */
const colored = (code: string, language: string) => highlight(code, language, Infinity) ?? [];

const isColored = (code: string, language: string) =>
  colored(code, language).some((line) => line.some(({ kind }) => kind !== "plain"));

test.each([
  ["Python", "return 1"],
  ["yml", "a: 1"],
  ["zsh", 'echo "hi"'],
  ["tsx", "const a = <b />"],
  ["php", "<?php return 1;"],
  ["mjs", "return 1"],
  ["powershell", 'Write-Host "hi"'],
  ["patch", "+ a"],
])("%s gets its colours when it is first asked for", (language, code) => {
  expect(isColored(code, language)).toBe(true);
});

// The last two are names that a plain lookup in an object of grammars could find: one is inherited
// from `Object`, the other is a helper of Prism.
test.each(["klingon", "constructor", "extend"])("%s is no language and stays plain", (language) => {
  expect(isColored("return 1", language)).toBe(false);
});

test("a script inside HTML has its colours", () => {
  expect(colored("<script>return 1</script>", "html")[0]).toContainEqual({
    text: "return",
    kind: "keyword",
  });
});

test("a comment over several lines has its colour on each", () => {
  const kinds = colored("/* a\nb */ 1", "js").map((line) => line.map(({ kind }) => kind));
  expect(kinds).toEqual([["comment"], ["comment", "plain", "number"]]);
});

// Each would take the highlighter from seconds to minutes.
test.each([
  ["jsx", "!`'<? "],
  ["scss", "a .```"],
  ["bash", '`"  '],
])("%s can be interrupted, whatever it holds", (language, part) => {
  const code = `${part.repeat(80)}\n`.repeat(40);
  const start = performance.now();
  expect(highlight(code, language, start + 20)).toBeUndefined();
  // The limit is far above the 20 ms because time is looked at between searches and at line ends,
  // not continuously.
  expect(performance.now() - start).toBeLessThan(1000);
});

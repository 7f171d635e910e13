import { expect, test } from "vitest";
import { highlight } from "./highlighter.ts";

const isColored = (code: string, language: string) =>
  highlight(code, language).some((line) => line.some(({ kind }) => kind !== "plain"));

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

test.each(["klingon", "constructor", "extend"])("%s is no language and stays plain", (language) => {
  expect(isColored("return 1", language)).toBe(false);
});

test("a script inside HTML has its colours", () => {
  expect(highlight("<script>return 1</script>", "html")[0]).toContainEqual({
    text: "return",
    kind: "keyword",
  });
});

import { afterEach, expect, test, vi } from "vitest";
import { cpuTime } from "#tests/cpu-time.ts";
import { speakable } from "./speakable.ts";
import { toUtterances } from "./utterances.ts";

afterEach(() => vi.unstubAllGlobals());

test.each([
  ["## Why?", "Why?"],
  [
    "## Heading one\n\n- [x] done\n1. **bold** and *it* ~~was~~",
    "Heading one. done. bold and it was",
  ],
  ["| a | b |\n|---|---|\n| 1 | 2 |", "a, b. 1, 2"],
  ["Intro:\n```js\nlet a\n```\nAfter", "Intro:. (a JavaScript code block). After"],
  ["See\n~~~python\nnever closed", "See. (a code block)"],
  [`Use \`${"x".repeat(41)}\` here`, "Use that snippet here"],
  ["> run_command_now in docs/guide/setup.md", "runcommandnow in setup.md"],
  [
    "A ![cat](x.png) [label](https://a.b), <https://c.d> or http://e.f/g",
    "A. (image: cat) label, a link or a link",
  ],
  ["请访问https://a.b/c查看文档", "请访问 a link 查看文档"],
  ["```npm test``` runs\n```js\nit\n```\nagain", "npm test runs. (a JavaScript code block). again"],
  ["*a* b *c*", "a b c"],
  ["🎉 ➡️", ""],
  ["---", ""],
])("%j reads %j", (markdown, spoken) => expect(speakable(markdown)).toBe(spoken));

test.each(["[", "[a](", "*a ", "`", "a/", " ", "- ", "|", "<http://", "~~a", "字"])(
  "a long run of %j is read in time",
  (piece) => {
    const text = piece.repeat(100_000 / piece.length);
    expect(cpuTime(() => toUtterances(text))).toBeLessThan(1000);
  },
);

test.each([
  [
    "Hi. Ok. Dr. Smith is here. Version 3. Next one!",
    320,
    ["Hi. Ok. Dr. Smith is here.", "Version 3. Next one!"],
  ],
  ["alpha beta, gamma delta epsilon zeta", 20, ["alpha beta, gamma", "delta epsilon zeta"]],
  ["one two three four, five six seven", 24, ["one two three four,", "five six seven"]],
  ["今日は雨です。傘をどうぞ", 10, ["今日は雨です。", "傘をどうぞ"]],
  ["abe\u0301cd", 3, ["ab", "e\u0301c", "d"]],
])("%j is cut for a limit of %i", (text, maxChars, utterances) => {
  expect(toUtterances(text, { maxChars })).toEqual(utterances);
});

test("an engine that knows no graphemes still cuts no character in half", () => {
  vi.stubGlobal("Intl", {});
  expect(toUtterances("ab𠮷cd", { maxChars: 3 })).toEqual(["ab", "𠮷c", "d"]);
  expect(() => toUtterances("a", { maxChars: 2.5 })).toThrow(RangeError);
});

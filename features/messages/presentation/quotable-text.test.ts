/*
 * Checks how markdown becomes plain text and which texts of a message can be quoted. The table
 * covers line breaks, lists, code, tables and inline HTML; the last test covers roles, the cache
 * and the length limit.
 */
import { expect, test } from "vitest";
import { quotableMessageSegments } from "./quotable-text.ts";
import { visibleTextFromMarkdown } from "./visible-text.ts";

test.each([
  ["# Plan\n\nGo *now*\nor later  \nor never", "Plan\n\nGo now or later\nor never"],
  ["- one\n- two\n\nDone", "one\ntwo\n\nDone"],
  ["- one\n\n- two", "one\n\ntwo"],
  ["[Site](https://x.com) ![pic](a.png) `a  b`", "Site a b"],
  ["```js\nif (a)\n  b()\n```", "if (a)\n  b()"],
  ["|a|b|\n|-|-|\n|x<br>y|<img alt='&lt;3'>|\n|1|2|", "a\tb\nx y\t<3\n1\t2"],
  ["A <b>bold</b> word<br>or two<BR />\n\n<p>gone</p>", "A bold word\nor two"],
  ["**提示：**请先备份", "提示：请先备份"],
  ["---", ""],
])("%j reads %j", (markdown, text) => {
  expect(visibleTextFromMarkdown(markdown)).toBe(text);
});

const long = (length: number) => [{ kind: "text" as const, text: "a".repeat(length) }];

test("a user's text is quoted as typed, a bot's as shown, and nothing of what is too long", () => {
  const blocks = [
    { kind: "text" as const, text: "**Hi**" },
    { kind: "text" as const, text: "---" },
  ];
  // The rule "---" is kept as a user's typed text, but leaves nothing visible for a bot and is
  // dropped.
  expect(quotableMessageSegments("user", blocks)).toEqual(["**Hi**", "---"]);
  expect(quotableMessageSegments("bot", blocks)).toEqual(["Hi"]);
  // The same array must come back, as the result is cached by the list's identity.
  expect(quotableMessageSegments("bot", blocks)).toBe(quotableMessageSegments("bot", blocks));

  expect(quotableMessageSegments("user", long(100_000))).toHaveLength(1);
  // The limit holds for the sum: 100,000 passes, 100,001 doesn't.
  expect(quotableMessageSegments("user", [...long(100_000), ...long(1)])).toEqual([]);
});

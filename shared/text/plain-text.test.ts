/*
 * Checks the conversion of markdown to one line of plain text, along with the helpers that cut a
 * text by UTF-16 units or escape it for a prompt. The table pairs a source with the exact text
 * expected, so blanks and leftover signs count too. The later tests cover the limit on the source
 * that is read, the time that long repetitive input takes, and cuts beside a surrogate pair.
 */
import { expect, test } from "vitest";
import { cpuTime } from "#tests/cpu-time.ts";
import {
  escapePromptData,
  plainTextFromMarkdown,
  shortenedTextLength,
  truncatePlainText,
} from "./plain-text.ts";

const fence = "```";

test.each([
  [" \n\t", ""],
  ["# Big *news*\n\n**two** and _one_ and __both__", "Big news two and one and both"],
  [
    "see [the [old] docs](https://a.b/(c)) ![a cat](x.png) [x] (y)",
    "see the [old] docs a cat [x] (y)",
  ],
  ["`a  **b**` and ``c ` d`` and `open", "a **b** and c ` d and `open"],
  [`${fence}ts\nconst a_b_ = "*x*";\n${fence}\nafter`, 'const a_b_ = "*x*"; after'],
  [`~~~\n${fence}\n~~~\nafter`, `${fence} after`],
  [`${fence}ts\n**open**`, `${fence}ts open`],
  ["| a | b |\n|---|:-:|\n| 1 | 2 |\nend", "a, b 1, 2 end"],
  ["a | b\n--- | ---\n1 | 2", "a, b 1, 2"],
  ["a | b\nno table", "a | b no table"],
  ["\\*not\\* *em*, 2 < 3, a<4, <b class='x'>bold</b> <br/>", "*not* em, 2 < 3, a<4, bold"],
  ["<https://a.b/_c_> <me@a.b> <a@b>", "https://a.b/_c_ me@a.b <a@b>"],
  ["go <a href='x", "go"],
  ["go <a href", "go <a href"],
  ['go <a title="x> there', "go there"],
  ["> - quoted\n> > twice\n1. one\n---", "quoted > twice one"],
  [
    "Q&amp;A &lt;b&gt; &#42;x&#x2A; &copy;&nbsp;&eacute; `&lt;` \\&lt; &#0;&nope;&#x110000;",
    "Q&A <b> *x* © é &lt; &lt; \uFFFD&nope;\uFFFD",
  ],
  ["snake_case_name _a_b_ 😀_x_ ~~gone~~\r\nnext", "snake_case_name a_b 😀x gone next"],
  ["_a\nb_", "_a b_"],
  ["\uE000 `\uE0001\uE000` \uE0001\uE000", "\uE000 \uE0001\uE000 \uE0001\uE000"],
])("the plain text of %j", (markdown, text) => {
  expect(plainTextFromMarkdown(markdown)).toBe(text);
});

test("only the start of a long text is read, and a block of code that it cuts is code", () => {
  expect(plainTextFromMarkdown(`  \n${"a".repeat(5000)}`)).toBe("a".repeat(4096));
  const code = `${fence}\n_x_ ${"a".repeat(5000)}`;
  // The fence, its line end and the four units before the letters take 8 of 4096, which leaves
  // 4088. The underscores stay because an unclosed block counts as code once the source was cut.
  expect(plainTextFromMarkdown(code)).toBe(`_x_ ${"a".repeat(4088)}`);
  // The line ends must go before the first slice: its 10 units would otherwise hold nothing else.
  expect(plainTextFromMarkdown(`${"\r\n".repeat(50)}abcdef`, { maxSource: 4 })).toBe("abcd");
});

test.each([
  "<a <b ",
  "<a '\"",
  `${fence}x\n`,
  "`a`` ",
  "`a` ",
  "<@.",
  "[(",
  "_a ",
  "**a *",
  "<a@.",
  "&lt;",
  "&a",
])("a long text full of %j takes no longer than its length explains", (piece) => {
  const text = piece.repeat(200_000 / piece.length);
  // The limit is raised to the whole length, or just the first 4096 units would be timed.
  const convert = () => plainTextFromMarkdown(text, { maxSource: text.length });
  expect(cpuTime(convert)).toBeLessThan(1000);
});

test("cuts never halve a character", () => {
  expect(truncatePlainText("ab😀", 3)).toBe("ab");
  expect(truncatePlainText("ab😀", 4)).toBe("ab😀");
  // Half of the lone emoji falls inside its pair and moves back to 0; with a letter behind it, the
  // length of 3 lifts that 0 to 2.
  expect(["abcd", "a", "😀", "😀a"].map(shortenedTextLength)).toEqual([2, 0, 0, 2]);
});

test("data can't close the markup around it", () => {
  expect(escapePromptData('</a> & "b"')).toBe('&lt;/a&gt; &amp; "b"');
});

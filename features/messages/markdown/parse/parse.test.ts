/*
 * Checks that a reply parsed piece by piece gives the same blocks as one parsed whole, and that
 * unchanged blocks remain the same objects. Growing text first passes through closeOpenMarks,
 * whose own results are pinned at the end.
 */
import { expect, test } from "vitest";
import { sampleReply } from "../sample.fixture.ts";
import { tree } from "./nodes.ts";
import { closeOpenMarks } from "./open-marks.ts";
import { parseGrowing, replyParser } from "./parse.ts";
import { markdown } from "./parser.ts";

const parseWhole = (text: string) => tree(markdown.parse(text, {}));

test.each([6, 40])("a reply that grows by %i letters reads as if parsed whole", (step) => {
  let growing = parseGrowing("");
  for (let end = step; end < sampleReply.length + step; end += step) {
    const text = sampleReply.slice(0, end);
    growing = parseGrowing(text, growing);
    // The growing parse closes open marks, so the whole one must be given the closed text too.
    expect(growing.blocks).toEqual(parseWhole(closeOpenMarks(text)));
  }
});

// In each pair the rest changes what the start seemed to be: a rule turns into text, a paragraph
// into a list item, a heading into a paragraph. In the last, "\r" and "\n" arrive apart but are
// one line end.
test.each([
  ["so\n***", "so***"],
  ["1. one\n\n2", ". two"],
  ["- one\r\n\r\n#", "two"],
  ["one\r\rtwo\r\rthree\r", "\nfour"],
])("%j takes up %j like one text", (start, rest) => {
  const growing = parseGrowing(start + rest, parseGrowing(start));
  expect(growing.blocks).toEqual(parseWhole(start + rest));
});

test("finished blocks and list items stay the same ones while the reply grows and when it ends", () => {
  const parse = replyParser();
  const first = parse("# Title\n\nText\n\n- one\n- tw", true);
  const second = parse("# Title\n\nText\n\n- one\n- two\n\nEnd [1]", true);
  expect(second.slice(0, 2)).toEqual(first.slice(0, 2));
  // Identity matters here, since an equal copy would be drawn again.
  for (const index of [0, 1]) expect(second[index]).toBe(first[index]);
  expect(second[2]?.children[0]).toBe(first[2]?.children[0]);

  const last = parse("# Title\n\nText\n\n- one\n- two\n\nEnd [1]\n\n[1]: https://a.example", false);
  for (const index of [0, 1, 2]) expect(last[index]).toBe(second[index]);
  // "[1]" becomes a link only now that its definition has arrived, which takes a parse of the
  // whole text.
  expect(last[3]?.children[1]).toMatchObject({ type: "link", address: "https://a.example" });
});

// By the standard rule, stars between punctuation and a letter can't close bold text.
test.each(["**提示：**请先备份", "这是**“重点”**内容", "**삭제(주의)**는"])(
  "%s has its bold words though no blank stands beside them",
  (text) => {
    const [paragraph] = parseWhole(text);
    const [bold] = (paragraph?.children ?? []).filter(({ type }) => type === "strong");
    expect(`**${bold?.children[0]?.content}**`).toBe(text.match(/\*\*.*\*\*/)?.[0]);
  },
);

test("another text starts anew", () => {
  const parse = replyParser();
  // Four blocks leave two final ones, which must not stand before the other text.
  parse("One\n\ntwo\n\nthree\n\nfour", true);
  expect(parse("Other", true)).toEqual(parseWhole("Other"));
});

// A mark with nothing behind it is dropped, one with words is closed, and a half-written closing
// mark gets only its missing star. A lone dash or "==" is held back, as it would turn the line
// above into a heading.
test.each([
  ["see **bo", "see **bo**"],
  ["see **bold** and **", "see **bold** and "],
  ["run `a ** b` and `c", "run `a ** b` and `c`"],
  ["the [hotel](https://ho", "the hotel"],
  ["```js\n2 ** `", "```js\n2 ** `"],
  ["```js\nf()\n``", "```js\nf()\n"],
  ["````md\n```\n**a", "````md\n```\n**a"],
  ["```js\nf()\n```\n**a", "```js\nf()\n```\n**a**"],
  ["so 2**8", "so 2**8"],
  ["so a ** b", "so a ** b"],
  ["这是**重点", "这是**重点**"],
  ["see **bold*", "see **bold**"],
  ["- [x] done", "- [x] done"],
  ["Both:\n- ", "Both:\n"],
  ["- one\n  -", "- one\n"],
  ["so\n==", "so\n"],
  ["```\na\n--", "```\na\n--"],
])("%j is drawn as %j while it grows", (text, closed) => {
  expect(closeOpenMarks(text)).toBe(closed);
});

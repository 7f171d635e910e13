/*
 * Checks that costly markdown is drawn only as far as its budget goes and then continues as one
 * source node, with no text lost between the two. The helpers measure the parsed tree: its depth,
 * its text, and how many source lines its nodes stand for. Finished and growing replies must be
 * cut at the same place.
 */
import { expect, test } from "vitest";
import { canColor } from "./budget.ts";
import type { MarkdownNode } from "./nodes.ts";
import { parseFinished, parseGrowing } from "./parse.ts";

/**
 * A row of "|a" alone is short: the parser fills it up to the number of columns.
 */
const table = (columns: number, rows: number, row = "|a".repeat(columns)) =>
  `${"|h".repeat(columns)}\n${"|-".repeat(columns)}\n${`${row}\n`.repeat(rows)}`;

const depthOf = (nodes: MarkdownNode[]): number =>
  Math.max(0, ...nodes.map(({ children }) => 1 + depthOf(children)));

const textOf = (nodes: MarkdownNode[]): string =>
  nodes.map(({ content, children }) => content + textOf(children)).join("");

/** What is written in the nodes stands in as many lines of the text. */
const linesOf = ({ type, children }: MarkdownNode): number =>
  type === "list_item" || type === "tr"
    ? 1
    : children.reduce((sum, child) => sum + linesOf(child), type === "table" ? 1 : 0);

// The last number is the fewest lines that must still be rendered. A list item costs 5 + 2 + 0.2 =
// 7.2, and 6000 / 7.2 is about 833, hence 800. It is 0 where the text is a single paragraph or
// quote, which can't be cut inside.
test.each([
  ["a table that fills its short rows", table(250, 250, "|a"), 5],
  ["a hundred of them", `${table(250, 250, "|a")}\n`.repeat(100), 5],
  ["a long table", table(20, 1000), 50],
  ["a long list", "- a\n".repeat(50_000), 800],
  ["a list in a quote", "> - a\n".repeat(2000), 800],
  ["2,000 links", "[a](https://a.example) ".repeat(2000), 0],
  ["quotes in quotes", `${">".repeat(500)} deep`, 0],
])("%s is cut at a line, and goes on as it was written", (_name, heavy, least) => {
  const rest = `${heavy}\n\nThe end`;
  const nodes = parseFinished(`# Title\n\n${rest}`);
  // Leaves out the title and the closing source node.
  const lines = nodes.slice(1, -1).reduce((sum, node) => sum + linesOf(node), 0);
  expect(lines).toBeGreaterThanOrEqual(least);
  const source = rest.split("\n").slice(lines).join("\n");
  expect(nodes.at(-1)).toMatchObject({ type: "source", content: source });
});

test("a long answer of the usual kind is rendered whole", () => {
  const part =
    "## Step\n\nSome **bold** words and `code`.\n\n- one\n- [two](https://a.example)\n\n";
  // The parts cost about 34 each, so 2750 together, and the table about 3140: just within 6000. A
  // slightly higher price in the cost table can fail this.
  const types = parseFinished(part.repeat(80) + table(8, 100)).map(({ type }) => type);
  expect(types.at(-1)).toBe("table");
});

test.each([
  "[a](https://a.example) and more\n\n".repeat(600),
  `${"- a\n".repeat(900)}\nThe end`,
  `${table(4, 900)}\nThe end`,
])("a growing reply runs out of budget where the finished one does", (text) => {
  // The list and the table run out inside a single block, after about 830 items and 375 rows.
  let growing = parseGrowing("");
  for (let end = 0; end < text.length + 97; end += 97) {
    growing = parseGrowing(text.slice(0, end), growing);
  }
  expect(growing.blocks.at(-1)?.type).toBe("source");
  expect(growing.blocks).toEqual(parseFinished(text));
});

test.each(["", "> ", "- ", "|a|\n|-|\n|"])(
  "a paragraph too long to lay out at once, behind %j, is plain text, and no other is",
  (before) => {
    // Stars don't count towards the length, but 5000 times "word" and a blank is still 24,999,
    // above the 20,000 allowed.
    const long = "**word** ".repeat(5000).trim();
    const nodes = parseFinished(`${before}${long}\n\n**The end**`);
    expect(textOf(nodes.slice(0, -1))).toContain(long);
    expect(textOf(nodes.slice(-1))).toBe("The end");
  },
);

test("of many paragraphs of the greatest length only some are laid out at once", () => {
  // Each paragraph stays just below the greatest length and costs about 1002, so five fit and the
  // sixth becomes source.
  const types = parseFinished(`${"a ".repeat(9999)}\n\n`.repeat(20)).map(({ type }) => type);
  expect(types.at(-1)).toBe("source");
  expect(types.length).toBeLessThan(8);
});

test("a link finds its address also behind what is too much to render", () => {
  // The parser gives up inside the list, before it reaches the definition, so the address must be
  // collected from the unparsed rest.
  const [paragraph] = parseFinished(`[A][1]\n\n${"- a\n".repeat(9000)}\n\n[1]: https://a.example`);
  expect(paragraph?.children[0]).toMatchObject({ type: "link", address: "https://a.example" });
});

test("thousands of marks around a letter nest only a few deep", () => {
  const nodes = parseFinished(`${"*".repeat(6000)}a${"*".repeat(6000)}`);
  expect(depthOf(nodes)).toBeLessThan(10);
  expect(textOf(nodes)).toBe("a");
});

// The entity becomes a mark only in parsing, so runs must be cut after it.
test.each(["\u0301", "&#x301;"])(
  "a run of the combining mark %j is cut, and none is lost",
  (mark) => {
    const text = textOf(parseFinished(`a${mark.repeat(5000)}`));
    expect(text).not.toMatch(/\p{M}{31}/u);
    expect(text.match(/\p{M}/gu)).toHaveLength(5000);
  },
);

test("code with an endless line stays without colours", () => {
  // 2000 words in 1001 short lines keep every limit; the 5000 letters below break only the one for
  // a line's length.
  expect(canColor("f(1);\n".repeat(1000))).toBe(true);
  expect(canColor("a".repeat(5000))).toBe(false);
});

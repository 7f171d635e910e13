/*
 * Checks by example how markdown becomes the plain text that a reader can select, and how a table
 * line is split into the cells this uses. Each row holds a name or a line, the input and the exact
 * result.
 */
import { expect, test } from "vitest";
import { selectableTextFromMarkdown } from "./selectable-text.ts";
import { tableCells } from "./table-cells.ts";

// In "breaks and gaps" a thematic break counts as an empty line and a run of those shrinks to one,
// while those at the start and end go.
test.each([
  ["marks", "# A **bold** `word`\r\n> quoted", "A bold word\nquoted"],
  ["a fence", "```ts\n  a **b**\n\n\n```\nafter", "  a **b**\n\n\nafter"],
  ["a longer fence that is never closed", "````\n```\n*a*\n", "```\n*a*\n"],
  ["backticks that open no fence", "```a``` *b*", "a b"],
  ["lists", "- *a*\n  + b\n2) c\n1.5 litres", "• a\n  • b\n2) c\n1.5 litres"],
  ["a table", "| a | b |\n|:--|--:|\n| 1 \\| 2 | `x|y` |\n| - | - |", "a | b\n1 | 2 | x|y\n- | -"],
  ["a lone row", "|a|*b*|", "a | b"],
  ["breaks and gaps", "\n\na\n\n\n* * *\n\nb\n- - -\n\n", "a\n\nb"],
  ["indented code", "a\n\n    *x*\n\n\ty\n\nb", "a\n\n*x*\n\ny\n\nb"],
  ["an indented line after a paragraph", "a\n    *x*", "a\nx"],
  ["an indented line in a list", "- a\n\n    *x*", "• a\n\nx"],
  [
    "code in lists and quotes",
    "1. *a*\n\n    ```c\n    #include <b.h>\n      **p;\n    ```\n2. c\n\n> ~~~\n> <d>\n>\n> ~~~\n> *e*",
    "1. a\n\n#include <b.h>\n  **p;\n2. c\n\n<d>\n\ne",
  ],
  ["empty code", "a\n```\n```\nb", "a\nb"],
  ["nothing", " \n", ""],
])("the selectable text of %s", (_, markdown, text) => {
  expect(selectableTextFromMarkdown(markdown)).toBe(text);
});

// "||" is too short for a row. Two backticks are closed by two, so the single one and the pipe
// between them stay in the cell.
test.each([
  ["||", null],
  ["| a", null],
  ["|a||", ["a", ""]],
  ["|``a`|b``|c|", ["``a`|b``", "c"]],
])("the cells of %j", (line, cells) => {
  expect(tableCells(line)).toEqual(cells);
});

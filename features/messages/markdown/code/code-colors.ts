/*
 * Holds the colours of code and the table that leads from the highlighter's token names to them.
 * Many names share one kind, and each kind has a pair of colours from which the appearance picks.
 */
import type { Appearance } from "#ui/theme/tokens.ts";

export interface CodeToken {
  text: string;
  kind: CodeTokenKind;
}

/**
 * Taken from the keys of the palette, so a new kind can't exist without its colours.
 */
export type CodeTokenKind = keyof typeof colors;

/** For dark and for light, each readable on the fill of a code block. */
const colors = {
  plain: ["#ABB2BF", "#383A42"],
  comment: ["#9AA0AD", "#60626A"],
  keyword: ["#CE84E1", "#A626A4"],
  string: ["#98C379", "#346F33"],
  number: ["#D19A66", "#835A00"],
  name: ["#61AFEF", "#2B5CC2"],
  tag: ["#E7818A", "#B33227"],
  address: ["#56B6C2", "#006A91"],
} as const;

/**
 * The pairs are ordered dark, then light: "number" gives "#D19A66" in dark and "#835A00" in light.
 */
export const codeColor = (kind: CodeTokenKind, appearance: Appearance): string =>
  colors[kind][appearance === "dark" ? 0 : 1];

/** What the highlighter calls the parts of code. */
export const tokenKinds: Readonly<Record<string, CodeTokenKind>> = {
  comment: "comment",
  prolog: "comment",
  cdata: "comment",
  keyword: "keyword",
  string: "string",
  char: "string",
  regex: "string",
  "attr-value": "string",
  "template-string": "string",
  inserted: "string",
  selector: "string",
  builtin: "string",
  number: "number",
  boolean: "number",
  constant: "number",
  "class-name": "number",
  "attr-name": "number",
  atrule: "number",
  function: "name",
  operator: "name",
  variable: "name",
  tag: "tag",
  property: "tag",
  symbol: "tag",
  deleted: "tag",
  important: "tag",
  url: "address",
  punctuation: "plain",
  interpolation: "plain",
};

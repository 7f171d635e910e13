import type { Appearance } from "#ui/theme/tokens.ts";

export interface CodeToken {
  text: string;
  kind: CodeTokenKind;
}

export type CodeTokenKind = keyof typeof colors;

/** For dark and for light, each readable on the fill of a code block. */
const colors = {
  plain: ["#ABB2BF", "#383A42"],
  comment: ["#8B93A3", "#70727A"],
  keyword: ["#C678DD", "#A626A4"],
  string: ["#98C379", "#3B7D3A"],
  number: ["#D19A66", "#986801"],
  name: ["#61AFEF", "#3168D8"],
  tag: ["#E06C75", "#C9392E"],
  address: ["#56B6C2", "#0178A6"],
} as const;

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

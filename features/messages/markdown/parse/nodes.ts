import type { Token } from "markdown-it";
import { withShortMarkRuns } from "#shared/text/hidden-characters.ts";
import { isTooLong } from "./budget.ts";

/** The markdown of a message as a tree: blocks, and inside them text with its marks. */
export interface MarkdownNode {
  /** The parser's name of it, such as "paragraph", "strong" or "code_inline". */
  type: string;
  tag: string;
  /** What stands in it, when that isn't `children`. */
  content: string;
  /** How it was written, such as the "." after a list item's number. */
  markup: string;
  /** What stands behind the opening line of a fence. */
  info: string;
  /** Of a link or an image. */
  address: string;
  title: string;
  /** The number that an ordered list begins with. */
  start: number;
  align: "left" | "center" | "right" | undefined;
  children: MarkdownNode[];
}

/** Marks inside more than so many others add nothing, and thousands would overflow the stack. */
const MAX_MARK_DEPTH = 6;
const marks = new Set(["strong_open", "em_open", "s_open"]);

/** The parser gives a flat list, in which every container has an opening and a closing token. */
export function tree(tokens: Token[]): MarkdownNode[] {
  const open: MarkdownNode[][] = [[]];
  for (const token of tokens) {
    if (token.nesting === -1) {
      open.pop();
      continue;
    }
    const siblings = open.at(-1) ?? [];
    if (token.type === "inline") {
      siblings.push(
        ...(isTooLong(token) ? [sourceNode(token.content)] : tree(token.children ?? [])),
      );
      continue;
    }
    if (open.length > MAX_MARK_DEPTH && marks.has(token.type)) {
      open.push(siblings);
      continue;
    }
    const node = nodeOf(token);
    siblings.push(node);
    if (token.nesting === 1) open.push(node.children);
  }
  return open[0] ?? [];
}

const nodeOf = (token: Token): MarkdownNode => ({
  type: token.type.replace(/_open$/, ""),
  tag: token.tag,
  // Code stays as it is, for the button that copies it.
  content: token.block ? token.content : withShortMarkRuns(token.content),
  markup: token.markup,
  info: token.info,
  address: String(token.attrGet("href") ?? token.attrGet("src") ?? ""),
  title: String(token.attrGet("title") ?? ""),
  start: Number(token.attrGet("start") ?? 1),
  align: alignOf(String(token.attrGet("style") ?? "")),
  children: tree(token.children ?? []),
});

/** Markdown that is shown as it was written. */
export const sourceNode = (source: string): MarkdownNode => ({
  type: "source",
  tag: "",
  content: withShortMarkRuns(source),
  markup: "",
  info: "",
  address: "",
  title: "",
  start: 1,
  align: undefined,
  children: [],
});

function alignOf(style: string): MarkdownNode["align"] {
  const align = /text-align:(\w+)/.exec(style)?.[1];
  return align === "left" || align === "center" || align === "right" ? align : undefined;
}

/** The words of a node, as one line. */
export function cellPlainText(node: MarkdownNode): string {
  if (node.type === "text" || node.type === "code_inline" || node.type === "source")
    return node.content;
  if (node.type === "softbreak" || node.type === "hardbreak") return " ";
  return node.children.map(cellPlainText).join("");
}

/** The old nodes wherever the new ones say the same, so that what was drawn of them stands. */
export function keepNodes(nodes: MarkdownNode[], last: MarkdownNode[]): MarkdownNode[] {
  return nodes.map((node, index) => keepNode(node, last[index]));
}

function keepNode(node: MarkdownNode, last: MarkdownNode | undefined): MarkdownNode {
  if (!last || node === last) return node;
  const children = keepNodes(node.children, last.children);
  const isSame =
    fields.every((field) => node[field] === last[field]) &&
    children.length === last.children.length &&
    children.every((child, index) => child === last.children[index]);
  return isSame ? last : { ...node, children };
}

const fields = [
  "type",
  "tag",
  "content",
  "markup",
  "info",
  "address",
  "title",
  "start",
  "align",
] as const;

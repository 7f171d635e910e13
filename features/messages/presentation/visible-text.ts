import MarkdownIt, { type Token } from "markdown-it";
import readBoldBesideCjk from "markdown-it-cjk-friendly";
import { droppedTableHtmlText } from "#contract/messages/table-html.ts";
import { stopBeyondBudget } from "../markdown/parse/budget.ts";
import { breakLinesAtTags } from "../markdown/parse/parser.ts";

const parser = stopBeyondBudget(
  breakLinesAtTags(
    new MarkdownIt("commonmark").enable(["table", "strikethrough"]).use(readBoldBesideCjk),
  ),
);

/** A piece of text, or how many line breaks must at least stand between its neighbours. */
type Piece = string | number;

/** What stands between two cells and two rows of a table. */
const separators = new Map([
  ["th_close th_open", "\t"],
  ["td_close td_open", "\t"],
  ["tr_close tr_open", "\n"],
  ["thead_close tbody_open", "\n"],
]);

const tableParts = new Set(["thead", "tbody", "tr", "th", "td"]);

/**
 * The words that a reader of the markdown sees, laid out as a browser would copy them: an empty line
 * around paragraphs, a tab between cells. Pictures, link addresses and markup leave nothing.
 */
export function visibleTextFromMarkdown(markdown: string): string {
  const tokens = parser.parse(markdown, {});
  const pieces = tokens.flatMap((token, index) => piecesOf(token, tokens[index - 1]));
  let text = "";
  let lineBreaks = 0;
  for (const piece of pieces) {
    if (typeof piece === "number") {
      lineBreaks = Math.max(lineBreaks, piece);
    } else if (piece !== "") {
      text += text === "" ? piece : "\n".repeat(lineBreaks) + piece;
      lineBreaks = 0;
    }
  }
  return text;
}

function piecesOf(token: Token, previous: Token | undefined): Piece[] {
  const { type, tag, content, hidden } = token;
  if (type === "inline")
    return [inlineText(token, previous?.tag === "td" || previous?.tag === "th")];
  if (type === "fence" || type === "code_block") return [1, content.replace(/\n$/, ""), 1];
  if (type === "html_block" || hidden) return [];
  if (tableParts.has(tag)) return [separators.get(`${previous?.type} ${type}`) ?? ""];
  return [tag === "p" ? 2 : 1];
}

function inlineText({ children }: Token, isCell: boolean): string {
  const text = (children ?? []).map((token) => {
    if (token.type === "softbreak") return " ";
    if (token.type === "hardbreak") return isCell ? " " : "\n";
    if (token.type === "html_inline") return isCell ? droppedTableHtmlText(token.content) : "";
    return token.type === "image" ? "" : token.content;
  });
  return text
    .join("")
    .replace(/[ \t]+/g, " ")
    .replace(/ ?\n ?/g, "\n")
    .trim();
}

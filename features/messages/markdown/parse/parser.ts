import MarkdownParser, { type MarkdownIt, type Token } from "markdown-it";
import readBoldBesideCjk from "markdown-it-cjk-friendly";
import { besideAddress } from "#shared/text/beside-address.ts";
import { RENDER_BUDGET, stopBeyondBudget } from "./budget.ts";

/**
 * Every destination parses as a link, whatever its scheme, and is judged where it is drawn: the
 * parser's own check would leave the brackets of a refused link in the text.
 */
const keepMarkdownLinkToken = () => true;

/** Only addresses written with a scheme become links: "notes.md" and "a@b.c" stay text. */
export function linkifyExplicitUrls(parser: MarkdownIt): MarkdownIt {
  parser.set({ linkify: true });
  // To the detector these are blanks. The settings below make it build its expressions anew.
  parser.linkify.re.src_ZCc += `|${besideAddress.source}`;
  parser.linkify.re.src_ZPCc += `|${besideAddress.source}`;
  parser.linkify.set({ fuzzyLink: false, fuzzyEmail: false }).add("ftp:", null).add("//", null);
  return parser;
}

/** In a table's cell no other mark begins a new line. */
export function breakLinesAtTags(parser: MarkdownIt): MarkdownIt {
  parser.inline.ruler.before("autolink", "line_break_tag", (state, silent) => {
    const [tag] = /^<br *\/?>/i.exec(state.src.slice(state.pos, state.pos + 10)) ?? [];
    if (!tag) return false;
    if (!silent) state.push("hardbreak", "br", 0);
    state.pos += tag.length;
    return true;
  });
  return parser;
}

/** The one parser of the app. All HTML but a line break is text to it. */
export const markdown = stopBeyondBudget(
  breakLinesAtTags(linkifyExplicitUrls(new MarkdownParser().use(readBoldBesideCjk))),
);
markdown.validateLink = keepMarkdownLinkToken;

/** The fenced and indented code of a text, also that in its lists and quotes. */
export function codeBlocks(text: string): Token[] {
  const tokens: Token[] = [];
  // Without their words, blocks cost little: only a text made to fell the app is too much.
  markdown.block.parse(text, markdown, { budget: 10 * RENDER_BUDGET }, tokens);
  return tokens.filter(({ type }) => type === "fence" || type === "code_block");
}

/** The code of a text, as "Copy code" gives it. */
export const markdownCodeBlocks = (text: string): string[] =>
  codeBlocks(text.replace(/\r\n?/g, "\n"))
    .map(({ content }) => withoutFinalNewline(content))
    .filter((code) => code.trim() !== "");

export const withoutFinalNewline = (code: string) => code.replace(/\n$/, "");

import type { MarkdownIt, Token } from "markdown-it";
import { isMermaidFence } from "./fences.ts";

/**
 * How much one text may cost to render, counted in pieces of text. A few kilobytes of markdown can ask
 * for a hundred thousand views: what lies beyond the budget is shown as it was written.
 */
export const RENDER_BUDGET = 6000;

/** More links and mentions in a user's own text stay text. */
export const MAX_PLAIN_LINKS = 200;

/** A longer paragraph is laid out in pieces: mixed directions cost the square of its length. */
export const MAX_PARAGRAPH_LENGTH = 20_000;

/** Each diagram is a web page of its own, with megabytes of script. */
const DIAGRAM_COST = 500;

const MAX_CODE_LINES = 2000;
const MAX_COLORED_LENGTH = 20_000;
const MAX_COLORED_WORDS = 4000;
/** The highlighter looks at the time only at the ends of lines. */
const MAX_COLORED_LINE = 500;

/** Longer code is rendered as one text, and not line by line. */
export const hasTooManyLines = (code: string): boolean =>
  code.split("\n", MAX_CODE_LINES + 1).length > MAX_CODE_LINES;

/** Each may get a colour, and with it a view, of its own. */
const wordsIn = (code: string) => code.match(/\w+|[-+*/=<>!&|%^~?]+/g)?.length ?? 0;

export const canColor = (code: string): boolean =>
  code.length <= MAX_COLORED_LENGTH &&
  wordsIn(code) <= MAX_COLORED_WORDS &&
  !hasTooManyLines(code) &&
  code.split("\n").every((line) => line.length <= MAX_COLORED_LINE);

const costs = new Map([
  ["text", 0.2],
  ["softbreak", 0.2],
  ["paragraph_open", 2],
  ["heading_open", 2],
  ["blockquote_open", 4],
  ["list_item_open", 5],
  ["th_open", 3.5],
  ["td_open", 3.5],
  ["link_open", 12],
  ["image", 12],
  ["table_open", 50],
  ["unparsed", Infinity],
]);

/** An image that the message carries is long, too, but is no text to lay out. */
const lengthOf = ({ children }: Token) =>
  (children ?? []).reduce((length, { content }) => length + content.length, 0);

export const isTooLong = (token: Token): boolean => lengthOf(token) > MAX_PARAGRAPH_LENGTH;

/** Next to nothing for a paragraph of the usual length, and 1000 for the longest. */
const layoutCost = (length: number) => length ** 2 / 400_000;

function costOfText(token: Token): number {
  if (isTooLong(token)) return layoutCost(MAX_PARAGRAPH_LENGTH); // its longest piece
  const costsOfParts = (token.children ?? []).map(costOf);
  return costsOfParts.reduce((sum, cost) => sum + cost, layoutCost(lengthOf(token)));
}

export function costOf(token: Token): number {
  const { type, nesting, content, info } = token;
  if (nesting === -1) return 0;
  if (type === "inline") return costOfText(token);
  if (type !== "fence" && type !== "code_block") return costs.get(type) ?? 1;
  const lines = hasTooManyLines(content) ? 0 : content.split("\n").length;
  const frame = isMermaidFence(info) ? DIAGRAM_COST : 50;
  return frame + lines + (info !== "" && canColor(content) ? wordsIn(content) * 0.7 : 0);
}

/** No text with more tokens for each piece of its budget fits it. */
const TOKENS_PER_PIECE = 3;
/** Of quotes, lists and their items. Deeper ones leave no room for a word, and the parser drops them. */
const MAX_LEVEL = 24;

/** A long document often ends with those of all its links. */
const linkAddresses = /^ {0,3}\[[^\]\n]+\]:[^\n]+/gm;

/** Makes a parser give up where it would take seconds itself: it fills each short row of a table. */
export function stopBeyondBudget(parser: MarkdownIt): MarkdownIt {
  parser.block.ruler.before("table", "unparsed", (state, line, endLine) => {
    const budget = Number(state.env["budget"] ?? RENDER_BUDGET);
    const isWithin = state.tokens.length < budget * TOKENS_PER_PIECE;
    if (isWithin && state.level < MAX_LEVEL) return false;
    const rest = state.src.slice(state.bMarks[line], state.eMarks[endLine - 1]);
    const references = (state.env["references"] ??= {});
    const addresses = rest.match(linkAddresses)?.join("\n\n") ?? "";
    parser.block.parse(addresses, parser, { references, budget: Infinity }, []);
    state.push("unparsed", "", 0).map = [line, endLine];
    state.line = endLine;
    return true;
  });
  return parser;
}

/**
 * To be drawn beside each other, as one text. A browser's time for a run grows with the square of its
 * length: 20,000 emoji in one would take seconds.
 */
export const inShortRuns = (text: string): string[] =>
  text.match(/[^]{1,1000}(?:\s|$)|[^]{1,1000}/gu) ?? [];

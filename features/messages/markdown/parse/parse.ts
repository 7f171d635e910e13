import type { Token } from "markdown-it";
import { costOf, RENDER_BUDGET } from "./budget.ts";
import { keepNodes, type MarkdownNode, sourceNode, tree } from "./nodes.ts";
import { closeOpenMarks } from "./open-marks.ts";
import { markdown } from "./parser.ts";

/** A text that is still being written, as far as it is parsed. */
export interface Growing {
  text: string;
  blocks: MarkdownNode[];
  /** How many of the blocks are final, and where the text behind them begins. */
  done: number;
  tailAt: number;
  /** What the final blocks have taken of the budget. */
  spent: number;
}

const nothing: Growing = { text: "", blocks: [], done: 0, tailAt: 0, spent: 0 };

/**
 * Costs the same however long the text already is: only its last two blocks are parsed again. One
 * wouldn't do, since more text can join the last block to the one before: below a paragraph, "***"
 * is a rule, and with "so***" behind it the paragraph's next line.
 */
export function parseGrowing(text: string, last = nothing): Growing {
  const known = text.startsWith(last.text) ? last : nothing;
  const final = known.blocks.slice(0, known.done);
  const rest = text.slice(known.tailAt);
  if (known.spent > RENDER_BUDGET) return { ...known, text, blocks: [...final, sourceNode(rest)] };

  const { nodes, starts } = parseWithinBudget(closeOpenMarks(rest), RENDER_BUDGET - known.spent);
  const tail = keepNodes(nodes, known.blocks.slice(known.done));
  const isSpent = tail.at(-1)?.type === "source"; // more text can't make it cheaper
  const done = Math.max(tail.length - (isSpent ? 1 : 2), 0);
  const { line = 0, spent = 0 } = starts[done] ?? {};
  return {
    text,
    blocks: [...final, ...tail],
    done: known.done + done,
    tailAt: skipLines(text, known.tailAt, line),
    spent: isSpent ? Infinity : known.spent + spent,
  };
}

/** What the budget doesn't cover, down to an item of a list or a row of a table, is plain source. */
function parseWithinBudget(text: string, budget: number) {
  const tokens = markdown.parse(text, { budget });
  const starts: { line: number; spent: number }[] = [];
  let cut = { index: 0, line: 0, isInside: false };
  let spent = 0;
  for (const [index, token] of tokens.entries()) {
    const line = token.map?.[0] ?? 0;
    const isInside = token.level > 0;
    if (!isInside && token.nesting >= 0) starts.push({ line, spent });
    if (canCutBefore(token, tokens[index - 1])) cut = { index, line, isInside };
    spent += costOf(token);
    if (spent <= budget) continue;
    if (cut.isInside) starts.push({ line: cut.line, spent });
    const source = sourceNode(text.slice(skipLines(text, 0, cut.line)));
    return { nodes: [...tree(tokens.slice(0, cut.index)), source], starts };
  }
  return { nodes: tree(tokens), starts };
}

/** Between two blocks, which may both stand in a list, a table or a quote. */
const canCutBefore = ({ map, nesting }: Token, previous: Token | undefined) =>
  map !== null && nesting >= 0 && previous?.nesting !== 1;

function skipLines(text: string, from: number, lines: number): number {
  const lineEnd = /\r\n?|\n/g;
  lineEnd.lastIndex = from;
  for (let line = 0; line < lines; line++) lineEnd.exec(text);
  return lineEnd.lastIndex;
}

const KEPT_TEXTS = 500;
const finished = new Map<string, MarkdownNode[]>();

/** Parses a text once, however often its row comes back into view. */
export function parseFinished(text: string): MarkdownNode[] {
  const blocks = finished.get(text) ?? parseWithinBudget(text, RENDER_BUDGET).nodes;
  finished.delete(text); // the newest stands last
  finished.set(text, blocks);
  const [oldest] = finished.keys();
  if (finished.size > KEPT_TEXTS && oldest !== undefined) finished.delete(oldest);
  return blocks;
}

/**
 * Parses one reply from its first words to the last, and keeps what it gave before wherever nothing
 * changed. A finished text is parsed as a whole: a link's definition at its end may change earlier
 * blocks.
 */
export function replyParser() {
  let last = nothing;
  return (text: string, isGrowing: boolean): MarkdownNode[] => {
    last = isGrowing
      ? parseGrowing(text, last)
      : { ...nothing, blocks: keepNodes(parseFinished(text), last.blocks) };
    return last.blocks;
  };
}

/** Parses one file as far as it is drawn, and keeps the blocks that it gave for a smaller budget. */
export function documentParser() {
  let last: MarkdownNode[] = [];
  return (text: string, budget: number): MarkdownNode[] => {
    last = keepNodes(parseWithinBudget(text, budget).nodes, last);
    return last;
  };
}

import type { Token } from "markdown-it";
import { keepNodes, type MarkdownNode, tree } from "./nodes.ts";
import { closeOpenMarks } from "./open-marks.ts";
import { markdown } from "./parser.ts";

/** A text that is still being written, as far as it is parsed. */
export interface Growing {
  text: string;
  blocks: MarkdownNode[];
  /** How many of the blocks are final, and where the text behind them begins. */
  done: number;
  tailAt: number;
}

const nothing: Growing = { text: "", blocks: [], done: 0, tailAt: 0 };

/**
 * Costs the same however long the text already is: only its last two blocks are parsed again. One
 * wouldn't do, since more text can join the last block to the one before: below a paragraph, "***"
 * is a rule, and with "so***" behind it the paragraph's next line.
 */
export function parseGrowing(text: string, last = nothing): Growing {
  const known = text.startsWith(last.text) ? last : nothing;
  const tokens = markdown.parse(closeOpenMarks(text.slice(known.tailAt)), {});
  const tail = keepNodes(tree(tokens), known.blocks.slice(known.done));
  const final = Math.max(tail.length - 2, 0);
  const lines = tokens.filter(beginsBlock)[final]?.map?.[0] ?? 0;
  return {
    text,
    blocks: [...known.blocks.slice(0, known.done), ...tail],
    done: known.done + final,
    tailAt: skipLines(text, known.tailAt, lines),
  };
}

const beginsBlock = ({ level, nesting }: Token) => level === 0 && nesting >= 0;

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
  const blocks = finished.get(text) ?? tree(markdown.parse(text, {}));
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

import type { CodeToken } from "./code-colors.ts";
import type { Highlight } from "./highlighter.ts";
import { shownCode } from "./shown-code.tsx";

/** Code that grows is coloured as a whole only after each of these steps. */
const STEP = 400;

/** Code that takes longer stays plain. */
const LONGEST_MS = 400;

/** What colouring has lately taken from the page, which then has twice as much time for itself. */
let debt = 0;
let countedAt = 0;

function isPagesTurn(): boolean {
  const now = performance.now();
  debt = Math.max(0, debt - (now - countedAt) / 2);
  countedAt = now;
  return debt >= LONGEST_MS;
}

let gaveUpAt = -Infinity;

/** Who has sent one block that takes too long may have sent hundreds: the next ones get less time. */
const timeToColor = () => Math.min(LONGEST_MS, 50 + (performance.now() - gaveUpAt) / 100);

export const plain = (code: string): CodeToken[][] =>
  code.split("\n").map((text) => (text === "" ? [] : [{ text, kind: "plain" }]));

interface Painted {
  lines: CodeToken[][];
  /** False while the colours wait for their turn. */
  isDone: boolean;
}

/** Keeps the lines that it gave before wherever nothing changed, which then aren't drawn again. */
export function codePainter() {
  let done = { highlight: plain as Highlight, code: "", lines: [] as CodeToken[][] };
  let isTooSlow = false;

  return function paint(
    code: string,
    language: string,
    isGrowing: boolean,
    wanted: Highlight,
    _attempt?: number, // The same code is painted once for each.
  ): Painted {
    const highlight = isTooSlow ? plain : wanted;
    const isKnown = highlight === done.highlight && code.startsWith(done.code);
    const before = isKnown ? done.lines : [];
    const rest = isKnown ? code.slice(done.code.length) : code;
    if (highlight !== plain && isPagesTurn()) {
      return { lines: [...before, ...plain(shownCode(rest))], isDone: false };
    }

    const isStep = !isGrowing || !isKnown || rest.length >= STEP;
    const start = performance.now();
    const colored = highlight(shownCode(isStep ? code : rest), language, start + timeToColor());
    debt += performance.now() - start;
    if (!colored) {
      isTooSlow = true;
      gaveUpAt = performance.now();
      return paint(code, language, isGrowing, plain);
    }
    if (!isStep) return { lines: [...before, ...colored], isDone: true };
    const lines = keepLines(colored, done.lines);
    done = {
      highlight,
      code: code.slice(0, code.lastIndexOf("\n") + 1),
      lines: lines.slice(0, -1),
    };
    return { lines, isDone: true };
  };
}

/** The old lines wherever nothing changed, which then aren't drawn again. */
const keepLines = (lines: CodeToken[][], last: CodeToken[][]): CodeToken[][] =>
  lines.map((line, index) => {
    const old = last[index];
    const isSame =
      old?.length === line.length &&
      old.every(({ text, kind }, at) => text === line[at]?.text && kind === line[at].kind);
    return isSame ? old : line;
  });

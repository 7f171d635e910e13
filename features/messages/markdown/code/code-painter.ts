import type { CodeToken } from "./code-colors.ts";
import type { Highlight } from "./highlighter.ts";
import { shownCode } from "./shown-code.tsx";

/** Code that grows is coloured as a whole only after each of these steps. */
const STEP = 400;

/** Code that needs more time than the first try has gets twice as much in each further one. */
const FIRST_TRY_MS = 50;
const LONGEST_TRY_MS = 400;

/** What colouring has lately taken from the page, which then has twice as much time for itself. */
let debt = 0;
let countedAt = 0;

function isPagesTurn(): boolean {
  const now = performance.now();
  debt = Math.max(0, debt - (now - countedAt) / 2);
  countedAt = now;
  return debt >= FIRST_TRY_MS;
}

let gaveUpAt = -Infinity;

/** Who has sent one block that takes too long may have sent hundreds: the next ones get less time. */
const longestTry = () =>
  Math.min(LONGEST_TRY_MS, FIRST_TRY_MS + (performance.now() - gaveUpAt) / 100);

export const plain = (code: string): CodeToken[][] =>
  code.split("\n").map((text) => (text === "" ? [] : [{ text, kind: "plain" }]));

interface Painted {
  lines: CodeToken[][];
  /** False while the colours need another try. */
  isDone: boolean;
}

/** Keeps the lines that it gave before wherever nothing changed, which then aren't drawn again. */
export function codePainter() {
  let done = { highlight: plain as Highlight, code: "", lines: [] as CodeToken[][] };
  let tryMs = FIRST_TRY_MS;

  return (
    code: string,
    language: string,
    isGrowing: boolean,
    wanted: Highlight,
    _attempt?: number, // The same code is painted once for each.
  ): Painted => {
    const highlight = tryMs > LONGEST_TRY_MS ? plain : wanted;
    const isKnown = highlight === done.highlight && code.startsWith(done.code);
    const rest = isKnown ? code.slice(done.code.length) : code;
    const color = (text: string, ms: number) =>
      highlight(shownCode(text), language, performance.now() + ms);
    const withRest = (lines = plain(shownCode(rest))) =>
      isKnown ? [...done.lines, ...lines] : lines;

    if (isGrowing && isKnown && rest.length < STEP) {
      return { lines: withRest(color(rest, FIRST_TRY_MS)), isDone: true };
    }
    if (highlight !== plain && isPagesTurn()) return { lines: withRest(), isDone: false };
    const start = performance.now();
    const colored = color(code, tryMs);
    debt += performance.now() - start;
    if (!colored) {
      tryMs *= 2;
      if (tryMs > longestTry()) {
        tryMs = Infinity;
        gaveUpAt = performance.now();
      }
      return { lines: withRest(), isDone: false };
    }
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

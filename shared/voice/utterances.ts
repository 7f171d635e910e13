import { textBoundary } from "../text/plain-text.ts";
import { speakable } from "./speakable.ts";

/** Cuts chat markdown into pieces that a speech engine says in one breath. */
export function toUtterances(markdown: string, { minChars = 12, maxChars = 320 } = {}): string[] {
  if (!Number.isInteger(maxChars) || maxChars < 2) {
    throw new RangeError("maxChars must be an integer of at least 2");
  }
  const utterances: string[] = [];
  for (const sentence of sentences(speakable(markdown))) {
    const [first = "", ...rest] = splitLong(sentence, maxChars);
    const last = utterances.at(-1);
    const joins =
      last !== undefined &&
      Math.min(last.length, first.length) < minChars &&
      last.length + 1 + first.length <= maxChars;
    utterances.push(joins ? `${utterances.pop()} ${first}` : first, ...rest);
  }
  return utterances;
}

const endsNoSentence = /(?:[.\d]|\b(?:e\.g|i\.e|etc|vs|Dr|Mr|Mrs|Ms|No|approx))$/;
/** The longest abbreviation and the character before it. */
const LOOK_BACK = 7;

function sentences(text: string): string[] {
  const found: string[] = [];
  let start = 0;
  for (const { 0: mark, index } of text.matchAll(/[.!?]["')\]]* /g)) {
    if (endsNoSentence.test(text.slice(Math.max(0, index - LOOK_BACK), index))) continue;
    found.push(text.slice(start, index + mark.length));
    start = index + mark.length;
  }
  return [...found, text.slice(start)].map((sentence) => sentence.trim()).filter(Boolean);
}

/** Cuts at a pause where there is one, else between two words. */
export function splitLong(sentence: string, max: number): string[] {
  const pieces: string[] = [];
  let rest = sentence;
  while (rest.length > max) {
    const cut = bestCut(rest, max);
    pieces.push(rest.slice(0, cut).trim());
    rest = rest.slice(cut).trim();
  }
  return rest ? [...pieces, rest] : pieces;
}

/** The wide ones have no blank after them, and the texts with them none between their words. */
const pauseMarks = [", ", "; ", " — ", "，", "、", "；", "。", "！", "？"];

function bestCut(text: string, max: number): number {
  const head = text.slice(0, max);
  const pause = Math.max(...pauseMarks.map((mark) => head.lastIndexOf(mark)));
  if (pause > max / 2) return pause + 1;
  const blank = head.lastIndexOf(" ");
  return blank > 0 ? blank : (graphemeBoundary(text, max) ?? textBoundary(text, max));
}

/** The phone's engine has no `Intl.Segmenter`. */
function graphemeBoundary(text: string, max: number): number | undefined {
  if (typeof Intl.Segmenter !== "function") return undefined;
  const index = new Intl.Segmenter().segment(text.slice(0, max + 2)).containing(max)?.index;
  return index === 0 ? undefined : index;
}

import { sanitizeUtf16ForJson } from "../thread/json-text.ts";
import { protectedValues, valueRanges } from "./redaction.ts";

/** Redacts text that arrives piece by piece. */
export interface StreamingRedactor {
  /** Takes the next piece and returns what may be sent now. */
  push: (text: string) => string;
  /** Returns the rest. */
  finish: () => string;
  /** What is held back by now is never sent. It still counts when a secret runs across it. */
  skip: () => void;
}

/** For each length of a value's beginning, the longest shorter one that it ends with. */
function shorterBeginnings(value: string): number[] {
  const shorter = [0];
  let matched = 0;
  for (let index = 1; index < value.length; index += 1) {
    while (matched > 0 && value[index] !== value[matched]) matched = shorter[matched - 1] ?? 0;
    if (value[index] === value[matched]) matched += 1;
    shorter.push(matched);
  }
  return shorter;
}

/** Tells how much of a text's end is the beginning of the value. */
function beginningFinder(value: string): (text: string) => number {
  const shorter = shorterBeginnings(value);
  return (text) => {
    let matched = 0;
    for (let index = Math.max(0, text.length - value.length + 1); index < text.length; index += 1) {
      while (matched > 0 && text[index] !== value[matched]) matched = shorter[matched - 1] ?? 0;
      if (text[index] === value[matched]) matched += 1;
    }
    return matched;
  };
}

export function createStreamingRedactor(secrets: readonly string[]): StreamingRedactor {
  const values = protectedValues(secrets);
  const beginnings = values.map(beginningFinder);
  let held = "";
  /** How much of the held text belongs to a secret whose marker is out, or was skipped. */
  let skipped = 0;

  function drain(cut: number): string {
    let output = "";
    let position = skipped;
    for (const [start, end] of valueRanges(held, values)) {
      if (start >= cut) break;
      if (start >= position) output += `${held.slice(position, start)}[redacted]`;
      position = Math.max(position, end);
    }
    output += held.slice(position, Math.max(cut, position));
    skipped = Math.max(0, position - cut);
    held = held.slice(cut);
    return output;
  }

  return {
    push(text) {
      held += text;
      const output = drain(held.length - Math.max(0, ...beginnings.map((find) => find(held))));
      // Half of a character waits for its other half.
      const isSplit = /[\uD800-\uDBFF]$/.test(output);
      if (isSplit) held = output.slice(-1) + held;
      return sanitizeUtf16ForJson(isSplit ? output.slice(0, -1) : output);
    },
    finish: () => sanitizeUtf16ForJson(drain(held.length)),
    skip() {
      skipped = values.length > 0 ? held.length : 0;
    },
  };
}

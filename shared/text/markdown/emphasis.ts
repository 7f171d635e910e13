interface Run {
  start: number;
  length: number;
  /** Underscores that no other run has been matched with yet. */
  left: number;
}

const endsInWord = /[\p{L}\p{N}\p{M}]$/u;
const startsInWord = /^[\p{L}\p{N}\p{M}]/u;

function match(run: Run, openers: Run[]) {
  for (let opener = openers.at(-1); opener && run.left > 0; opener = openers.at(-1)) {
    const matched = Math.min(run.left, opener.left);
    run.left -= matched;
    opener.left -= matched;
    if (opener.left === 0) openers.pop();
  }
}

/** Takes away the underscores around words and leaves those inside them, as in some_name. */
export function stripUnderscoreEmphasis(text: string): string {
  const runs: Run[] = [];
  let openers: Run[] = [];
  let lastEnd = 0;
  for (const { index: start, 0: underscores } of text.matchAll(/_+/g)) {
    const { length } = underscores;
    const run = { start, length, left: length };
    // Two units hold the whole neighbour, even one that is a surrogate pair.
    const before = text.slice(Math.max(0, start - 2), start);
    const after = text.slice(start + length, start + length + 2);
    if (text.slice(lastEnd, start).includes("\n")) openers = [];
    if (!startsInWord.test(after) && /\S$/.test(before)) match(run, openers);
    if (run.left > 0 && !endsInWord.test(before) && /^\S/.test(after)) openers.push(run);
    runs.push(run);
    lastEnd = start + length;
  }
  let written = "";
  let from = 0;
  for (const { start, length, left } of runs) {
    written += text.slice(from, start + left);
    from = start + length;
  }
  return written + text.slice(from);
}

export function stripEmphasis(text: string): string {
  return text
    .replace(/\*\*([^\n]+?)\*\*/g, "$1")
    .replace(/\*([^*\n]+)\*/g, "$1")
    .replace(/~~([^]+?)~~/g, "$1");
}

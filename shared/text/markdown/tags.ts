const tagStart =
  /[!?]|\/?[A-Za-z][A-Za-z0-9-]*(?:[/>]|\s+(?:[/>]|[A-Za-z_:@][^\s"'<>/=&]*(?:[\s=/>]|$)))/y;

function startsTag(text: string, at: number): boolean {
  tagStart.lastIndex = at + 1;
  return tagStart.test(text);
}

/**
 * The index after a tag, or nothing when it never ends. `endless` remembers the "<" that lead
 * nowhere, so that a text full of them is still read only once.
 */
function tagEnd(text: string, start: number, endless: Set<number>): number | undefined {
  const passed: number[] = [];
  let quote = "";
  let endInQuote: number | undefined;
  for (let at = start; at < text.length; at += 1) {
    const character = text.charAt(at);
    if (quote !== "") {
      if (character === ">") endInQuote ??= at + 1;
      if (character !== quote) continue;
      quote = "";
      endInQuote = undefined;
    } else if (character === ">") {
      return at + 1;
    } else if (character === '"' || character === "'") {
      quote = character;
    } else if (character === "<") {
      if (endless.has(at)) break;
      passed.push(at);
    }
  }
  if (quote !== "") return endInQuote ?? text.length;
  for (const at of passed) endless.add(at);
  return undefined;
}

/** Puts a space in the place of each tag. */
export function stripTags(text: string): string {
  const endless = new Set<number>();
  let written = "";
  let from = 0;
  for (let at = text.indexOf("<"); at !== -1; at = text.indexOf("<", Math.max(at + 1, from))) {
    const end = startsTag(text, at) ? tagEnd(text, at, endless) : undefined;
    if (end === undefined) continue;
    written += `${text.slice(from, at)} `;
    from = end;
  }
  return written + text.slice(from);
}

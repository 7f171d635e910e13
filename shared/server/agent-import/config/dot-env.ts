/**
 * Reads the text of a ".env" file line by line into entries that hold both the bare value, for
 * use, and the literal form, for writing back. Lines that are no assignment are dropped, and a
 * repeated name keeps its last value.
 */
interface DotEnvEntry {
  /** Escapes are not decoded. */
  value: string;
  /** As it is written back, with its quotes. */
  literal: string;
}

const assignment = /^\s*(?:export\s+)?([A-Za-z_]\w*)\s*=(.*)$/s;
const quotedValue = /^('.*?'|"(?:[^"\\]|\\.)*")\s*(?:#.*)?$/s;

function readValue(raw: string): DotEnvEntry {
  const literal = quotedValue.exec(raw.trim())?.[1];
  if (literal !== undefined) return { value: literal.slice(1, -1), literal };
  // A "#" starts a comment only after whitespace: "a#b # c" gives "a#b". A quote that is never
  // closed ends up here too and stays part of the value.
  const value = raw.replace(/\s#.*/s, "").trim();
  return { value, literal: value };
}

export function readDotEnv(text: string): Map<string, DotEnvEntry> {
  const entries = new Map<string, DotEnvEntry>();
  for (const line of text.split("\n")) {
    const [, name, raw = ""] = assignment.exec(line) ?? [];
    if (name !== undefined) entries.set(name, readValue(raw));
  }
  return entries;
}

export function parseDotEnv(text: string): Record<string, string> {
  return Object.fromEntries([...readDotEnv(text)].map(([name, { value }]) => [name, value]));
}

/** No part of a name may touch a mention from outside. */
const notAfterName = "(?<![\\p{L}\\p{N}_-])";
const notBeforeName = "(?![\\p{L}\\p{N}_-])";
const blanksAtStart = /^[^\S\r\n]+/;
const blanksAtEnd = /(?<![^\S\r\n])[^\S\r\n]+$/;

/** For a pattern with the flag "u", which takes no needless escapes. */
export const escapedPattern = (text: string): string =>
  text.replace(/[\\^$.*+?()[\]{}|/]/g, "\\$&");

/** Where "@" and a name stand in a text, and what is called so. */
export interface Mention<Named> {
  start: number;
  end: number;
  /** In lower case. */
  name: string;
  named: Named;
}

/**
 * Every mention in the text, in its order. "@Research Bot" doesn't mention "Research" as well. Of
 * several that have the same name each takes one mention, in their order; the last takes the rest.
 */
export function findMentions<Named extends { name: string }>(
  text: string,
  all: readonly Named[],
): Mention<Named>[] {
  const left = all
    .filter(({ name }) => name.trim() !== "")
    .toSorted((one, other) => other.name.length - one.name.length);
  if (left.length === 0) return [];
  const names = left.map(({ name }) => escapedPattern(name)).join("|");
  const pattern = new RegExp(`${notAfterName}@(?:${names})${notBeforeName}`, "giu");
  return Array.from(text.matchAll(pattern)).flatMap(({ 0: token, index: start }) => {
    const name = token.slice(1).toLowerCase();
    const [named, next] = left.filter((each) => each.name.toLowerCase() === name);
    if (!named) return [];
    if (next) left.splice(left.indexOf(named), 1);
    return [{ start, end: start + token.length, name, named }];
  });
}

export const hasMentionToken = (text: string, name: string): boolean =>
  findMentions(text, [{ name }]).length > 0;

/** Removes the mentions with the blanks beside them, and touches no other blank. */
export function withoutMentions(text: string, mentions: readonly Mention<unknown>[]): string {
  return mentions.reduceRight((rest, { start, end }) => {
    const before = rest.slice(0, start);
    const after = rest.slice(end);
    const [line, next] = [before.replace(blanksAtEnd, ""), after.replace(blanksAtStart, "")];
    if (/^(?:[\r\n]|$)/.test(next)) return line + next;
    if (/(?:[\r\n]|^)$/.test(line)) return before + next; // keeps the indentation
    return line + (line !== before || next !== after ? " " : "") + next;
  }, text);
}

export const stripMentionToken = (text: string, name: string): string =>
  withoutMentions(text, findMentions(text, [{ name }])).trim();

/** What may be a name that nobody has given us: it ends where its characters do. */
const freeName = "[a-z0-9][a-z0-9_-]{0,39}";

/** In lower case, each once. */
export function parseMentionNames(text: string): string[] {
  const tokens = text.match(new RegExp(`@${freeName}`, "gi")) ?? [];
  return [...new Set(tokens.map((token) => token.slice(1).toLowerCase()))];
}

const handoffPhrases = [
  new RegExp(`hand(?:\\s+(?:this|off|it))?\\s+to\\s+@?(${freeName})`, "i"),
  new RegExp(`@(${freeName})\\s+take`, "i"),
];

/** Whom "hand it to writer" or "@writer take this" names. */
export function inferHandoffTargetName(text: string): string | undefined {
  for (const phrase of handoffPhrases) {
    const name = phrase.exec(text)?.[1];
    if (name !== undefined) return name;
  }
  return undefined;
}

export function inferHandoffTargetBotId(
  text: string,
  bots: readonly { id: string; name: string }[],
): string | undefined {
  const named = bots.filter(({ name }) => name.trim() !== "");
  const follows = ({ name }: { name: string }) =>
    new RegExp(
      `(?<![\\p{L}\\p{N}_])to\\s+@?${escapedPattern(name.trim())}${notBeforeName}`,
      "iu",
    ).test(text);
  const phrase = inferHandoffTargetName(text)?.toLowerCase();
  const bot =
    named.find(follows) ??
    named.find(({ name }) => hasMentionToken(text, name.trim())) ??
    named.find(({ name }) => name.toLowerCase() === phrase);
  return bot?.id;
}

/** No part of a name may touch a mention from outside. */
const notAfterName = "(?<![\\p{L}\\p{N}_-])";
const notBeforeName = "(?![\\p{L}\\p{N}_-])";
const blank = "[^\\S\\r\\n]";

/** For a pattern with the flag "u", which takes no needless escapes. */
export const escapedPattern = (text: string): string =>
  text.replace(/[\\^$.*+?()[\]{}|/]/g, "\\$&");

/** "@" and one of the names; of several that fit, the first in the list. */
function tokenPattern(names: readonly string[]): string {
  return `${notAfterName}@(?:${names.map(escapedPattern).join("|")})${notBeforeName}`;
}

export function hasMentionToken(text: string, name: string): boolean {
  return name.trim() !== "" && new RegExp(tokenPattern([name]), "iu").test(text);
}

/** The names that the text mentions, as they are written there. */
export function findMentionedNames(text: string, names: readonly string[]): string[] {
  if (names.length === 0) return [];
  const tokens = text.match(new RegExp(tokenPattern(names), "giu")) ?? [];
  return tokens.map((token) => token.slice(1));
}

/** Removes every mention of the name with the blanks beside it, and touches no other blank. */
export function stripMentionToken(text: string, name: string): string {
  if (name.trim() === "") return text.trim();
  const token = `${tokenPattern([name])}(${blank}*)`;
  const mentions = new RegExp(`(?<!${blank})(${blank}*)(?:${token})+`, "giu");
  /** Also true at both ends of the text. */
  const isBreak = (index: number) => "\r\n".includes(text.charAt(index));
  return text
    .replace(mentions, (match: string, before: string, after: string, start: number) => {
      if (isBreak(start + match.length)) return "";
      if (isBreak(start - 1)) return before; // the line's indentation
      return before || after ? " " : "";
    })
    .trim();
}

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

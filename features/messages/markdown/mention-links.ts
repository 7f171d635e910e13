import { escapedPattern } from "#shared/composer/mention-tokens.ts";

const SCHEME = "tovela-mention:";

/** The id of the bot that a link stands for. */
export function markdownMentionId(address: string): string | undefined {
  if (!address.startsWith(SCHEME)) return undefined;
  try {
    return decodeURIComponent(address.slice(SCHEME.length)) || undefined;
  } catch {
    return undefined;
  }
}

const code = /```[^]*?(?:```|$)|~~~[^]*?(?:~~~|$)|(?:^|\n)(?: {4}|\t)[^\n]*|`[^`\n]+`/;
// The lengths are bounded: else each of a thousand "[" would be followed to the end of the text.
const link = /!?\[(?:\\.|[^\]\\\n]){0,300}\]\([^)\n]{0,2000}\)/;
const address = /<[^<>\s]+>|(?:[a-z][a-z\d+.-]{0,30}:\/\/|\b(?:mailto|tel):)[^\s<>]+/;

const codeStretches = new RegExp(`(${code.source})`, "i");
const protectedStretches = new RegExp(`(${code.source}|${link.source}|${address.source})`, "i");
const mentionLinks = /!?\[((?:\\.|[^[\]\\\n])*)\]\(\s*<?tovela-mention:[^)\n]*\)/gi;
const blockMarker = /^\s*(?:[#>|]|```|~~~|[-*+]\s|\d+[.)]\s)/;

/**
 * Writes each bot into the texts as a link on its name, where that first stands, else in front.
 * Mention links that the texts bring along are undone: only the bots given here are mentioned.
 */
export function withMentions(
  texts: readonly string[],
  targets: readonly { id: string; name: string }[],
): string[] {
  const written = texts.map((text) =>
    mapBetween(text, codeStretches, (part) => part.replace(mentionLinks, "$1")),
  );
  if (written.length === 0) return written;
  for (const { id, name } of targets) {
    if (name.trim() !== "")
      writeMention(written, name.trim(), `${SCHEME}${encodeURIComponent(id)}`);
  }
  return written;
}

function writeMention(texts: string[], name: string, target: string) {
  const label = name.replace(/[\\[\]*_`<>]/g, "\\$&");
  const mention = `[${label}](${target})`;
  // A bot may have written the name with the same escapes.
  const names = [name, label].map(escapedPattern).join("|");
  const pattern = new RegExp(`(?<![\\p{L}\\p{N}_])(?:${names})(?![\\p{L}\\p{N}_])`, "u");
  for (const [index, text] of texts.entries()) {
    let found = false;
    const linked = mapBetween(text, protectedStretches, (part) => {
      if (found || !pattern.test(part)) return part;
      found = true;
      return part.replace(pattern, () => mention);
    });
    if (!found) continue;
    texts[index] = linked;
    return;
  }
  const first = texts[0] ?? "";
  texts[0] = `${mention}${blockMarker.test(first) ? "\n\n" : " "}${first}`;
}

/** Changes what stands between the stretches. `stretches` is one group, so `split` keeps them. */
const mapBetween = (text: string, stretches: RegExp, change: (part: string) => string): string =>
  text
    .split(stretches)
    .map((part, index) => (index % 2 === 0 ? change(part) : part))
    .join("");

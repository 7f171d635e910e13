import { protectCode, protectEscapes } from "./markdown/code.ts";
import { stripEmphasis, stripUnderscoreEmphasis } from "./markdown/emphasis.ts";
import { protectEntities } from "./markdown/entities.ts";
import { keepTexts } from "./markdown/kept-texts.ts";
import { flattenTableRows } from "./markdown/lines.ts";
import { protectAutolinks, unwrapLinks } from "./markdown/links.ts";
import { stripTags } from "./markdown/tags.ts";

/** The index, moved off the middle of a character that takes two UTF-16 units. */
export function textBoundary(text: string, index: number): number {
  const splitsPair =
    /[\uD800-\uDBFF]/.test(text.charAt(index - 1)) && /[\uDC00-\uDFFF]/.test(text.charAt(index));
  return splitsPair ? index - 1 : index;
}

export function truncatePlainText(text: string, maximum: number): string {
  return text.length <= maximum ? text : text.slice(0, textBoundary(text, maximum));
}

/** Half the length, for prompts that are shortened until they fit. */
export function shortenedTextLength(text: string): number {
  const half = textBoundary(text, Math.floor(text.length / 2));
  return half === 0 && text.length > 2 ? 2 : half;
}

/** For data that stands inside the markup of a prompt. */
export function escapePromptData(text: string): string {
  return text.replaceAll("&", "&amp;").replaceAll("<", "&lt;").replaceAll(">", "&gt;");
}

function readSource(markdown: string, maximum: number): { text: string; isCut: boolean } {
  // Line ends take two units at most, so what lies further back can't be read below either.
  const isLong = markdown.length > 2 * maximum;
  const source = isLong ? markdown.trimStart().slice(0, 2 * maximum + 2) : markdown;
  const text = source.replaceAll("\r\n", "\n");
  if (text.length <= maximum) return { text, isCut: false };
  const trimmed = text.trimStart();
  return { text: truncatePlainText(trimmed, maximum), isCut: trimmed.length > maximum };
}

/**
 * The words that a reader of the markdown would see, on one line. Made for previews: it also copes
 * with a text that ends in the middle of a link, a tag or a block of code.
 */
export function plainTextFromMarkdown(
  markdown: string,
  { maxSource = 4096 }: { maxSource?: number } = {},
): string {
  const source = readSource(markdown, maxSource);
  const kept = keepTexts();
  // The order matters: code hides all other markup, escapes hide single characters of it, and
  // lines are looked at only once nothing that spans several of them is left.
  let text = protectCode(kept.guard(source.text), source.isCut, kept);
  text = protectEntities(protectEscapes(text, kept), kept);
  text = protectAutolinks(unwrapLinks(text), kept);
  text = stripUnderscoreEmphasis(stripTags(text));
  text = stripEmphasis(flattenTableRows(text));
  return kept.restore(text).replace(/\s+/g, " ").trim();
}

export function truncatedPlainText(markdown: string, maximum: number): string {
  return truncatePlainText(plainTextFromMarkdown(markdown), maximum);
}

import { absoluteUrl } from "#contract/addresses/urls.ts";

/**
 * Marks that are seen by what they do: they make up an emoji, choose the form of a Chinese letter, or
 * join and part letters of the scripts from Arabic to Khmer.
 */
const picture = String.raw`\p{Extended_Pictographic}[\uFE0E\uFE0F]?[\u{1F3FB}-\u{1F3FF}]?`;
const seen = [
  String.raw`\u{1F3F4}[\u{E0061}-\u{E007A}]{5}\u{E007F}`, // the flag of Scotland
  String.raw`${picture}(?:\u200D${picture})*`,
  String.raw`[#*\d]\uFE0F\u20E3`,
  String.raw`\p{Ideographic}[\u{E0100}-\u{E01EF}]`,
  String.raw`(?=[\u0620-\u109F\u1780-\u17FF])[\p{L}\p{M}][\u200B-\u200D]`,
].join("|");

/** Braille without a dot is a letter to Unicode, and looks like a blank. */
const hidden = String.raw`(?![\n\t])[\p{Cf}\p{Cc}\p{Zl}\p{Zp}\p{Default_Ignorable_Code_Point}\u2800]`;
const seenOrHidden = new RegExp(String.raw`(${seen})|(${hidden})\2*`, "gu");

const emptyLines = /\n(?:[^\S\n]*\n){3,}/g;
const longBlanks = /[^\S\n]{100,}/g;

const times = (sign: string, count: number) => (count > 1 ? `⟨${sign} × ${count}⟩` : `⟨${sign}⟩`);

function named(character: string, run: string) {
  const number = character.codePointAt(0)!.toString(16).toUpperCase();
  return times(`U+${number.padStart(4, "0")}`, run.length / character.length);
}

/**
 * Laying out one letter with thousands of combining marks takes seconds. No script has a run of 30, so
 * each such run gets a hair space to stand on.
 */
export const withShortMarkRuns = (text: string): string =>
  text.replace(/[\p{M}\u200C\u200D]{30}/gu, "$&\u200A");

/**
 * For whatever a person approves, and for names from outside. Marks for the direction of writing
 * could else make the dangerous part of a command look like its comment, and empty lines push it out
 * of sight.
 */
export const showHiddenCharacters = (text: string): string =>
  withShortMarkRuns(
    text
      .replaceAll("\r\n", "\n")
      .replace(seenOrHidden, (run: string, isSeen?: string, character?: string) =>
        isSeen === undefined && character ? named(character, run) : run,
      )
      .replace(emptyLines, (lines) => `\n${times("↵", lines.split("\n").length - 2)}\n`)
      .replace(longBlanks, (blanks) => times("␣", blanks.length)),
  );

/**
 * For whatever leads elsewhere. An address begins with its true host, in Latin letters alone: others
 * can look the same, and what may stand before the host can look like another one.
 */
export function showAddress(address: string): string {
  const url = absoluteUrl(address);
  if (!url?.host) return showHiddenCharacters(address);
  const { host, pathname, search, hash } = url;
  return showHiddenCharacters(host + (pathname === "/" ? "" : pathname) + search + hash);
}

/** The same for a site that is named without its scheme. */
export function showSite(site: string): string {
  const address = `https://${site}`;
  return showAddress(site.includes("://") || !absoluteUrl(address) ? site : address);
}

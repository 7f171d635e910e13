/** A letter or digit of Hebrew, Arabic and other scripts that run from right to left. */
export const rightToLeft = String.raw`[\u0590-\u08FF\uFB1D-\uFDFF\uFE70-\uFEFF\u{10800}-\u{10FFF}\u{1E800}-\u{1EFFF}]`;

const between = String.raw`(?: (?:\d+:? )?|[.,:!?-] ?)(?=${rightToLeft})`;

/**
 * Words of such letters, as they follow each other in a sentence: with a blank, a sign or a number
 * between them. Some are joined or parted by a mark.
 */
export const rightToLeftWords = new RegExp(
  String.raw`(${rightToLeft}(?:${rightToLeft}|[\u200C\u200D]|${between})*)`,
  "gu",
);

/** Chinese and Japanese have blanks only between words in Latin letters. */
const noBlank = /(?<![a-z])\n|\n(?![a-z])/gi;

/** Makes one text of the pieces in which a recognizer hands it over. */
export function joinHeard(pieces: readonly string[], language: string): string {
  const trimmed = pieces.map((piece) => piece.trim().replace(/\s+/g, " "));
  const text = trimmed.filter(Boolean).join("\n");
  return (/^(ja|zh)\b/.test(language) ? text.replace(noBlank, "") : text).replaceAll("\n", " ");
}

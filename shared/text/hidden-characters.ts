const hidden = /(?!\n)[\p{Cf}\p{Cc}]/gu;

const named = (character: string) => {
  const number = character.codePointAt(0)!.toString(16).toUpperCase();
  return `⟨U+${number.padStart(4, "0")}⟩`;
};

/**
 * For whatever a person approves. Marks for the direction of writing could else make the dangerous
 * part of a command look like its comment.
 */
export const showHiddenCharacters = (text: string): string => text.replace(hidden, named);

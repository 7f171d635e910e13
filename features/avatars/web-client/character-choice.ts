import { shippedHash } from "#shared/avatars/hash.ts";
import { colorPartOf, wrappedIndex } from "../library/organic-value.ts";
import { BOT_CHARACTER_COUNT, BOT_CHARACTERS, type Character } from "./characters.ts";

export const characterAt = (index: number): Character =>
  BOT_CHARACTERS[wrappedIndex(index, BOT_CHARACTER_COUNT)]!;

/** An unknown id counts as the first character's. */
export function characterIndexOfId(id: string): number {
  const index = BOT_CHARACTERS.findIndex((character) => character.id === id);
  return Math.max(index, 0);
}

export const characterById = (id: string): Character => characterAt(characterIndexOfId(id));

/** The character that a stored avatar value names, if it does. */
export function characterIndexOf(value: string): number | undefined {
  const number = Number(/^#(?:[\da-fA-F]{3}){1,2}::shape_(\d+)$/.exec(value)?.[1]);
  return Number.isSafeInteger(number) ? number % BOT_CHARACTER_COUNT : undefined;
}

/** The stored avatar value with another character. */
export const withCharacter = (value: string, index: number): string =>
  `${colorPartOf(value) || "#F97316"}::shape_${wrappedIndex(index, BOT_CHARACTER_COUNT)}`;

/** The character that the value names, else one that follows from the bot's identity. */
export const resolveCharacter = (value: string, identity = ""): Character =>
  characterAt(characterIndexOf(value) ?? shippedHash(identity || value));

/** For a new bot: of the least used characters, the first that comes after `usedIds[0]`. */
export function nextCharacter(usedIds: readonly string[]): string {
  const start = usedIds[0] ? characterIndexOfId(usedIds[0]) + 1 : 0;
  const uses = (id: string) => usedIds.filter((used) => used === id).length;
  return BOT_CHARACTERS.map((_, step) => characterAt(start + step).id).reduce((least, id) =>
    uses(id) < uses(least) ? id : least,
  );
}

/*
 * Pins down how stored values, identities and used ids lead to a character, and how one color
 * leads to five paints.
 */
import { expect, test } from "vitest";
import { nextCharacter, resolveCharacter, withCharacter } from "./character-choice.ts";
import { characterPaint } from "./character-look.ts";

// Of 12 characters, 13 wraps to index 1. A color name or a number beyond the safe integers doesn't
// count, so the identity "a" decides.
test.each([
  ["#ff0000::shape_13", "a", "mushroom"],
  ["#ff0000::shape_007", "a", "bubble"],
  ["red::shape_3", "a", "cloud"],
  ["#ff0000::shape_9007199254740992", "a", "cloud"],
  ["#ff0000", "", "ghost"],
  ["", "", "mushroom"],
])("the value %j of %j is the %s", (value, identity, id) => {
  expect(resolveCharacter(value, identity).id).toBe(id);
});

test("a bot's character can be changed", () => {
  expect(withCharacter("", -1)).toBe("#F97316::shape_11");
  expect(withCharacter("#abc::shape_4", 14)).toBe("#abc::shape_2");
});

// An unknown id counts as the flower at index 0, so the search starts at the mushroom.
test.each([
  [[], "flower"],
  [["flower"], "mushroom"],
  [["bunny", "flower"], "mushroom"],
  [["unknown"], "mushroom"],
])("after %j a new bot is the %s", (used, id) => {
  expect(nextCharacter(used)).toBe(id);
});

test("five paints follow from one color", () => {
  const paints = ["#f97316", "#ff851a", "#b85510", "#693009", "#fdcaa6"];
  expect(Object.values(characterPaint("#F97316"))).toEqual(paints);
  expect(characterPaint("teal").deep).toBe("teal");
});

/*
 * Checks the avatar colors from the hash up to the finished name and bubble colors. Exact hashes
 * and hex values are fixed here because a change to them would alter how existing bots look.
 */
import { describe, expect, test } from "vitest";
import {
  BOT_AVATAR_COLORS,
  botNameColor,
  chatUserBubbleColors,
  resolvePersonaColorDef,
} from "./bot-colors.ts";
import { contrastRatio } from "./contrast.ts";
import { shippedHash, shippedRandom } from "./hash.ts";

test("hash and random numbers are those of the other clients", () => {
  // No characters are mixed in, so this is the hash's starting value itself.
  expect(shippedHash("")).toBe(2166136261);
  expect(shippedHash("abc")).toBe(440920331);
  expect(shippedRandom(440920331)()).toBe(0.5166419988963753);
});

describe("a bot's color", () => {
  // A hex value is compared as text with the built-in ones: "#FFF" isn't "#FFFFFF" and so counts
  // as custom. "#A97EFE" is only the light form of violet, which isn't searched.
  test.each([
    ["abc", undefined, "blue"],
    ["", "", "yellow"],
    ["abc", "#abc::shape_2", "blue"],
    ["abc", "VIOLET", "violet"],
    ["abc", "executive violet", "violet"],
    ["abc", "#8b5cf6", "violet"],
    ["abc", "#A97EFE", "custom"],
    ["abc", "#FFFFFF", "white"],
    ["abc", "#FFF", "custom"],
  ])("of the seed %j with %j is %s", (seed, color, id) => {
    expect(resolvePersonaColorDef(seed, color).id).toBe(id);
  });

  test("that is a custom one has a darker form and eyes that can be seen", () => {
    // Brightness decides the eyes, with the limit at 180: "#abc" reaches about 183.9 and gets dark
    // ones, "#0FF" about 178.8 and gets white ones.
    expect(resolvePersonaColorDef("", "#abc")).toMatchObject({
      light: "#abc",
      dark: "#8895a3",
      eyeColor: "#141414",
    });
    expect(resolvePersonaColorDef("", "#0FF").eyeColor).toBe("#FFFFFF");
  });
});

test("contrast doesn't depend on the order", () => {
  expect(contrastRatio("#fff", "#000000")).toBeCloseTo(21, 10);
  expect(contrastRatio("#000000", "#fff")).toBeCloseTo(21, 10);
  expect(contrastRatio("#123456", "#123456")).toBe(1);
});

// "#8D6E63" can carry white text as it is, while lighter colors are darkened in steps of 5 percent
// until they can.
test.each([
  ["#8B5CF6", "#8457E9"],
  ["#EAB308::shape_3", "#906D00"],
  ["#8D6E63", "#8D6E63"],
  ["#FFF", "#717171"],
  ["#000", "#000000"],
  ["::shape_1", "#BE5710"],
  ["violet", "#326ED1"], // no color: the one that follows from the seed
  ["#FFFFFF", undefined],
  ["data:image/png;base64,AA", undefined],
])("bubbles beside %s are %s", (value, background) => {
  expect(chatUserBubbleColors(value, "abc")?.background).toBe(background);
});

test.each(["#202020", "#F2F2F1"])("every bot's name can be read on %s", (background) => {
  for (const color of [...BOT_AVATAR_COLORS, "#000", "#FFF::shape_1", "data:image/png;base64,AA"]) {
    expect(
      contrastRatio(botNameColor("seed", color, background), background),
    ).toBeGreaterThanOrEqual(4.5);
  }
});

test("a bot's name has the color of its avatar, also when that has a shape", () => {
  // On a dark background the name starts from the light form of orange, which is readable already
  // and stays unchanged.
  expect(botNameColor("milo", "#F97316::shape_3", "#202020")).toBe("#FF781C");
});

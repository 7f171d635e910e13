/*
 * Pins down how prompts and routines refer to skills: a forced call on the first line, "@"
 * mentions with and without known names, expansion into skill text, and renaming. The last test
 * covers merging and the catalog text.
 */
import { expect, test } from "vitest";
import { formatSkillsCatalogInstruction, mergeBuiltinSkills } from "./catalog.ts";
import {
  expandSkillReferencesInPrompt,
  extractForcedSkillName,
  extractRoutineSkillMentions,
  renameRoutineSkillMentions,
} from "./skill-references.ts";

// Only the first line can call a skill, and the whole of it is the name. "/Chat  settings" and
// "/settings: General" are composer actions, and 81 characters is one over the limit.
test.each([
  ["  // Deploy App \n\n now\nplease", { name: "Deploy App", rest: "now\nplease" }],
  ["USE  skill:deploy", { name: "deploy", rest: "" }],
  ["/Chat  settings", null],
  ["/settings: General", null],
  ["/deploy\r\nnow", null],
  [`/${"a".repeat(81)}`, null],
  ["say /deploy", null],
])("%j forces %j", (prompt, forced) => {
  expect(extractForcedSkillName(prompt)).toEqual(forced);
});

// With known names the result follows their length, not their place in the text, hence "deploy"
// before "C++". A blank known name does not bring back guessing.
test.each([
  ["Run @Daily Report then, @daily report.", [], ["Daily Report"]],
  ["@everyone please, mail ada@example.com（@Ship）", [], ["Ship"]],
  ["@deploy app now", ["Deploy", "Deploy App"], ["Deploy App"]],
  ["@c++ and @Deploy, @Deployed", ["C++", " deploy ", "DEPLOY"], ["deploy", "C++"]],
  ["@ nobody", [" "], []],
])("%j with the skills %j mentions %j", (text, known, names) => {
  expect(extractRoutineSkillMentions(text, known)).toEqual(names);
});

/**
 * One name begins the other, so matching the shorter one first would leave "it" behind.
 */
const skills = [
  { name: "Ship", content: "Steps\n" },
  { name: "Ship It", content: "More" },
];

// The second prompt is already expanded and must not get the steps twice; in the third, "Steps
// count" merely starts like the content.
test.each([
  ["/ship\ntoday", "Use skill: Ship\n\nSteps\n\ntoday"],
  [" Use skill: Ship\n\nSteps\n\ntoday", "Use skill: Ship\n\nSteps\n\ntoday"],
  ["/ship\nSteps count", "Use skill: Ship\n\nSteps\n\nSteps count"],
  [
    "Do @ship and @ship it now",
    "Use skill: Ship It\n\nMore\n\nUse skill: Ship\n\nSteps\n\nDo and now",
  ],
  ["/other\n@Ship", "Use skill: Ship\n\nSteps\n\n/other"],
  ["Ask  @Ada", "Ask  @Ada"],
])("%j is expanded to %j", (prompt, expanded) => {
  expect(expandSkillReferencesInPrompt(prompt, skills)).toBe(expanded);
});

test("mentions are renamed in one pass, the longest name first", () => {
  // The new "Ship It" is itself an old name and must not be renamed again, and "$&" must arrive
  // literally.
  const renames = new Map(Object.entries({ Ship: "Ship It", "Ship It": "$& Go" }));
  expect(renameRoutineSkillMentions("@ship, (@SHIP IT) a@ship", renames)).toBe(
    "@Ship It, (@$& Go) a@ship",
  );
});

test("own skills replace built-in ones, and a bot is told of the first 50", () => {
  // The own " s0" replaces S0, which leaves 59 + 1 = 60 skills and makes S1 the first one listed.
  const builtin = Array.from({ length: 60 }, (_, n) => ({ name: `S${n}`, description: "d" }));
  const merged = mergeBuiltinSkills(builtin, [{ name: " s0", description: "own" }]);
  expect([merged.length, merged.at(-1)?.description]).toEqual([60, "own"]);
  const lines = formatSkillsCatalogInstruction(merged)?.match(/^- .*/gm);
  expect([lines?.length, lines?.[0]]).toEqual([50, "- S1: d"]);
  expect(formatSkillsCatalogInstruction([])).toBeUndefined();
});

/*
 * Checks reading, building and renaming of SKILL.md texts together, because the three must agree
 * on one small dialect of YAML. Tables pin down single values and error messages, and a seeded
 * random round trip covers combinations that no table lists. The rename cases compare whole files,
 * so a change to an unrelated byte fails them.
 */
import { expect, test } from "vitest";
import { seededRandom } from "#tests/seeded-random.ts";
import { parseSimpleYamlObject } from "./read-front-matter.ts";
import { renameSkillMd } from "./rename-skill.ts";
import { buildSkillMd, parseSkillMd } from "./skill-md.ts";

const skill = (frontMatter: string) => `---\n${frontMatter}\n---\n\nBody\n`;

test("a file from Windows reads the same, and its body keeps its line ends", () => {
  // The byte order mark is skipped, and 1.50 is read as the number 1.5, so the name turns into the
  // text "1.5".
  const text = `\uFEFF${skill("name: 1.50\n# a comment\ndescription: Use when: asked")}`;
  expect(parseSkillMd(text.replaceAll("\n", "\r\n"))).toEqual({
    name: "1.5",
    description: "Use when: asked",
    body: "Body\r\n",
    frontmatter: { name: 1.5, description: "Use when: asked" },
  });
});

// The first case has no line between the two markers, which the pattern needs. A list is no usable
// name. The "__proto__" case proves that a nested mapping can't supply an inherited name and
// description.
test.each([
  ["---\n---\nBody", "SKILL.md must start with YAML frontmatter (--- ... ---)."],
  [skill("name: a\n  more"), "Unexpected indented frontmatter line without a key."],
  [skill("name = a"), "Invalid frontmatter line: name = a"],
  [skill("name: [a]\ndescription: b"), "SKILL.md frontmatter requires name."],
  [skill("__proto__:\n  name: a\n  description: b"), "SKILL.md frontmatter requires name."],
  [skill("name: a"), "SKILL.md frontmatter requires description."],
  [skill(`name: ${"a".repeat(81)}\ndescription: b`), "Skill name must be at most 80 characters."],
  [
    skill(`name: ${"a".repeat(80)}\ndescription: ${"b".repeat(2001)}`),
    "Skill description must be at most 2000 characters.",
  ],
])("%j is refused", (text, error) => {
  expect(parseSkillMd(text)).toEqual({ error });
});

// In the third case "\d" is no valid JSON escape, so only the quotes are taken off. Apostrophes
// inside "don't" and "won't" open no quotes, since a quoted piece has to be quoted as a whole.
test.each([
  ["'it''s'", "it's"],
  ['"a\\tb"', "a\tb"],
  ['"C:\\dir"', "C:\\dir"],
  ["True # no comment", "True # no comment"],
  [`[a, , 2, "b, c", 'd, e', don't, won't]`, ["a", 2, "b, c", "d, e", "don't", "won't"]],
  [">\n  one\n  two\n\n  three\n    code\n  four", "one two\n\nthree\n  code\nfour\n"],
  ["|+\n  one\n\n", "one\n\n\n"],
  ["|-1\n   deep\n\tflat", "  deep\nflat"],
  ["\n  - a\n  - true", ["a", true]],
  ["\n  a:\n    b: [c]", { a: "", b: "[c]" }],
  ["", ""],
])("the value %j is read as %j", (written, value) => {
  // The earlier "key: old" shows that the last duplicate wins, and "next: 1" that a value stops
  // before the following key.
  expect(parseSimpleYamlObject(`key: old\nkey: ${written}\nnext: 1`)).toEqual({
    key: value,
    next: 1,
  });
});

test("a skill is written with its name first, and quotes only where they are needed", () => {
  // The "old" name must give way to the one passed in. "1.0" needs its quotes, or it would be read
  // back as the number 1.
  const frontmatter = {
    version: "1.0",
    name: "old",
    license: "MIT",
    tags: ["a, b", 2],
    metadata: { note: "one: two\nthree", deep: { a: 1 }, plain: "yes" },
    none: null,
  };
  expect(
    buildSkillMd({ name: " Ship ", description: "When: asked", body: "Go", frontmatter }),
  ).toBe(
    String.raw`---
name: Ship
description: |-
  When: asked
license: MIT
metadata:
  note: "one: two\nthree"
  deep: {"a":1}
  plain: yes
none:
tags: ["a, b", "2"]
version: "1.0"
---

Go`,
  );
  // The name holds only a space, so it is missing once trimmed.
  expect(() => buildSkillMd({ name: " ", description: "", body: "" })).toThrow("name is required");
  expect(() => buildSkillMd({ name: "a", description: "", body: "" })).toThrow("description is");
});

test("whatever is written is read back the same", () => {
  const random = seededRandom(1);
  // Chosen for characters that mean something to the reader: quotes, markers, brackets, line ends
  // and number parts.
  const pieces = "a|1|.5|-|true|: |:| |  |\t|\n|\n|\r|\u2028|\"|'|\\|,|[|]|#|>|---|é".split("|");
  const text = () =>
    Array.from({ length: random(6) }, () => pieces[random(pieces.length)]).join("");
  for (let round = 0; round < 5000; round++) {
    // The "n" keeps the name from being blank, and trimming matches what buildSkillMd does, so the
    // comparison below can be exact.
    const name = `${text()}n${text()}`.trim();
    const description = text().trim() || "d";
    // The computed "__proto__" defines an ordinary field; written as a plain key it would set the
    // prototype instead.
    const frontmatter = {
      name,
      description,
      ["__proto__"]: { ["__proto__"]: text(), entry: text() },
      flag: random(2) === 0,
      list: Array.from({ length: random(4) }, text),
      number: (random(2000) - 1000.5) * 10 ** (random(60) - 30),
      text: text(),
    };
    const parts = { name, description, body: "Body\n", frontmatter };
    expect(parseSkillMd(buildSkillMd(parts))).toEqual(parts);
  }
});

// A nested name, a name after the closing marker and an earlier duplicate stay as they are. A
// block value goes away with all its lines, and "true" gets quotes so that it is read back as
// text.
test.each([
  ["name: old  \n# kept\nmeta:\n  name: x", "New-2", "name: New-2\n# kept\nmeta:\n  name: x"],
  ["name: first\nname: second", "true", 'name: first\nname: "true"'],
  ["name: >\n  one\n\n  two\nkey: 1", "Café $&", 'name: "Café $&"\nkey: 1'],
  ["key: 1\nname: |\n  one\n", "1.5", 'key: 1\nname: "1.5"'],
  ["name: old\n--- \nname: body", "New", "name: New\n--- \nname: body"],
  ["title: old", "New", "title: old"],
])("in %j the name becomes %j and nothing else changes", (before, name, after) => {
  // The same cases run with both line ends, which renaming must not mix.
  for (const lineEnd of ["\n", "\r\n"]) {
    const file = (frontMatter: string) => skill(frontMatter).replaceAll("\n", lineEnd);
    expect(renameSkillMd(file(before), name)).toBe(file(after));
  }
});

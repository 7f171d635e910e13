/*
 * Checks how one skill is judged from its front matter, body and neighbouring files, and which
 * paths of a home count as skills.
 */
import { expect, test } from "vitest";
import { skillItem, skillItems } from "./skill-items.ts";

const skill = (frontMatter: string, body = "") =>
  `---\nname: a\ndescription: b\n${frontMatter}\n---\n${body}`;

/**
 * Covers a list with padded names, a plain string, and records with a `name`. TOKEN is asked for
 * twice but must come out once.
 */
const requirements = `metadata:
  openclaw:
    requires:
      bins: [gh, " jq "]
      env: TOKEN
    os: [darwin, Linux]
required_environment_variables:
  - name: TOKEN
  - name: HOME`;

// "golang" and "transcripts/" only contain the looked-for words, so the first skill is ready. With
// `requirements`, scripts/a lies in the folder, but the empty body never refers to it, so neither
// a folder nor a code warning follows. In the last case the YAML is broken, so its platforms have
// no effect.
test.each([
  ["", "```golang\ntranscripts/a", [], [], { kind: "ready" }],
  ["", " ~~~ Python\n", [], ["runs_code"], { kind: "needs_review", reason: "runs_code" }],
  [
    "",
    "Run `scripts/a`",
    ["scripts/a"],
    ["bundled_files", "runs_code"],
    { kind: "needs_setup", needs: [{ kind: "bundled_files" }] },
  ],
  [
    requirements,
    "",
    ["scripts/a"],
    ["needs_setup"],
    { kind: "needs_setup", needs: [{ kind: "requires", names: ["gh", "jq", "TOKEN", "HOME"] }] },
  ],
  [
    "platforms: [macos]",
    "{baseDir}",
    [],
    ["needs_setup", "bundled_files"],
    { kind: "unsupported", reason: "other_platform" },
  ],
  ["platforms: [macos]\nnot: valid: yaml", "", [], [], { kind: "ready" }],
])("a skill with %j and the body %j is judged", (frontMatter, body, files, warnings, status) => {
  // A byte order mark and lone carriage returns must not hinder the parsing, and must still be
  // there in the returned `content`.
  const content = `\uFEFF${skill(frontMatter, body).replaceAll("\n", "\r")}`;
  expect(skillItem("id", content, files)).toMatchObject({ content, warnings, status });
});

// The padded texts sit at the length limit and one past it. Paths that are too deep or too shallow
// aren't skills at all, so they don't appear as skipped either.
test("a home's skills lie one to four folders deep, and broken ones are named", () => {
  const { skills, skipped } = skillItems(
    new Map([
      ["skills/a/b/c/d/SKILL.md", skill("").padEnd(100_000)],
      ["skills/long/SKILL.md", skill("").padEnd(100_001)],
      [".agents/skills/a/SKILL.md", skill("")],
      ["skills/a/b/c/d/e/SKILL.md", skill("")],
      ["skills/SKILL.md", skill("")],
    ]),
  );
  expect(skills.map(({ id }) => id)).toEqual([
    "skills:.agents/skills/a/SKILL.md",
    "skills:skills/a/b/c/d/SKILL.md",
  ]);
  expect(skipped).toEqual([{ path: "skills/long/SKILL.md", reason: "invalid_skill" }]);
});

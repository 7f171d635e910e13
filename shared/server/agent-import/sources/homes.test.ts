/*
 * Runs both home parsers on small homes built in memory, and checks the fingerprint and the
 * identity reader by themselves. The `stock` texts are made to hit listed fingerprints, so they
 * pass as unchanged templates without quoting one. Most expectations use `toMatchObject`, which
 * ignores fields that aren't named but still compares the length and order of arrays.
 */
import { expect, test } from "vitest";
import { parseHermes } from "./hermes.ts";
import { parseOpenClawIdentity } from "./openclaw-identity.ts";
import { parseOpenClaw } from "./openclaw.ts";
import { fingerprint } from "./stock-files.ts";

const home = (texts: Record<string, string>) =>
  Object.entries(texts).map(([path, content]) => ({ path, content }));

/** Their endings were searched for, so that each has the fingerprint of a real template. */
const stock = {
  agents: `${"Read BOOT.md ".padEnd(793, ".")}1nya6P`,
  identity: `${"Name: Stock ".padEnd(61, ".")}ay4c4D`,
  persona: `${"Be kind ".padEnd(309, ".")}XKxcgu`,
};

test("a fingerprint is FNV-1a and the length", () => {
  // The empty text keeps the hash's start value. `\s` matches the byte order mark too, so the
  // second text is hashed as "abc", three bytes long.
  expect(["", "\uFEFF abc\r\n"].map(fingerprint)).toEqual(["811c9dc5:0", "1a47e90b:3"]);
});

// The first case shows that the first filled name wins and that runs of spaces shrink to one. In
// the second, a hint and a template phrase count as empty, and "Creature" beats "Vibe" although it
// comes later. In the third, "****" peels down to nothing, while a single "*" is too short to
// peel.
test.each([
  [
    "- **Name:** `Ada  L`\nname: Later\n- **Vibe**: __calm__",
    { name: "Ada L", description: "calm" },
  ],
  [
    "Name: _(pick one)_\nVibe: warm\nCreature: owl\nTheme: Your signature — pick one that feels right",
    { description: "owl" },
  ],
  ["Name: *\nTheme: ****", { name: "*" }],
])("the identity %j is %j", (text, identity) => {
  expect(parseOpenClawIdentity(text)).toEqual({ ...identity, unused: [] });
});

// "BOOT.md" occurs twice but is listed once, and the persona file gets no mentions at all. "First
// run again" isn't a runtime heading, because that phrase must end the line. The blank USER.md and
// the nested memory/old/c.md give nothing.
test("an OpenClaw home gives instructions and memory, and says what stays behind", () => {
  const files = home({
    "memory/b.md": "B",
    "memory/a.md": "A",
    "memory/old/c.md": "C",
    "USER.md": " \n",
    "MEMORY.md": "M",
    "AGENTS.md":
      "## 💓 Heartbeats - go!\nSee BOOT.md, memory/YYYY-MM-DD.md, BOOT.md\n# First run again",
    "SOUL.md": "See BOOT.md",
    "IDENTITY.md": "Emoji: 🦉",
    "TOOLS.md": "",
  });
  const agent = parseOpenClaw(files, "workspace-ada");
  expect(agent).toMatchObject({
    suggestedName: "ada",
    instructions: [
      { title: "SOUL.md", role: "persona", mentions: [] },
      {
        role: "working",
        stock: false,
        mentions: ["💓 Heartbeats - go!", "BOOT.md", "memory/YYYY-MM-DD.md"],
      },
    ],
    memory: [{ path: "MEMORY.md" }, { path: "memory/a.md" }, { path: "memory/b.md" }],
    skipped: [
      { path: "IDENTITY.md: Emoji", reason: "runtime" },
      { path: "TOOLS.md", reason: "runtime" },
    ],
  });
});

// SOUL.md holds the AGENTS.md template here, so it isn't stock. The stock AGENTS.md has no
// mentions although its text names BOOT.md.
test("an unchanged template is stock under its own name, whatever its front matter and spaces", () => {
  const files = home({
    "SOUL.md": stock.agents,
    "AGENTS.md": `\uFEFF---\r\ntitle: x\r\n---\r\n${stock.agents.replaceAll(" ", "\r\n ")}\r\n`,
    "IDENTITY.md": stock.identity,
  });
  expect(parseOpenClaw(files, "")).toMatchObject({
    instructions: [{ stock: false }, { stock: true, mentions: [] }],
    skipped: [{ path: "IDENTITY.md", reason: "default" }],
  });
});

// The same persona text is stock in SOUL.md but not in HERMES.md, whose role is "working". One
// skill is built in by its title and the other by its folder. "Two § three" stays whole, since
// only a line with nothing but the sign parts entries.
test("a Hermes home leaves its built-in skills behind, and its memories become paragraphs", () => {
  const files = home({
    "SOUL.md": stock.persona,
    "HERMES.md": stock.persona,
    "memories/MEMORY.md": "§\r\nOne\r\nline\r\n § \r\nTwo § three\r\n§",
    "memories/USER.md": "§\n",
    "skills/.bundled_manifest": "Maps: 1a2b\r\n\r\nnotes",
    "skills/x/maps/SKILL.md": "---\nname: Atlas\ndescription: d\n---",
    "skills/a/SKILL.md": "---\nname: Notes\ndescription: d\n---",
    "skills/own/SKILL.md": "---\nname: Own\ndescription: d\n---",
  });
  expect(parseHermes(files)).toMatchObject({
    instructions: [{ stock: true }, { stock: false, role: "working" }],
    memory: [
      { id: "memory:memories/MEMORY.md", path: "MEMORY.md", content: "One\nline\n\nTwo § three\n" },
    ],
    skills: [{ name: "Own" }],
    skipped: [
      { path: "skills/a/SKILL.md", reason: "builtin" },
      { path: "skills/x/maps/SKILL.md", reason: "builtin" },
    ],
  });
});

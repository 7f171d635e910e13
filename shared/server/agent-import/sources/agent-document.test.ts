/*
 * Checks how an assistant's reply becomes a parsed agent, from the fence around it to names, paths
 * and skipped skills. One long reply packs in most edge cases, and two short tests cover document
 * detection and cutting.
 */
import { expect, test } from "vitest";
import { isAgentDocument, parseAgentDocument } from "./agent-document.ts";

const code = "```";

test("an assistant's reply is read from inside its fence", () => {
  // The outer fence has four backticks and the inner one three, so "# Memory" inside the inner
  // block stays text and doesn't open a section.
  const agent = parseAgentDocument(
    `Here you are:
\`${code}markdown
# Name

Ada
The second line
# INSTRUCTIONS
Be brief.
${code}
# Memory
${code}
# Memory notes
# Memory
Likes tea.
## Memory
One
## Empty
## 旅行 (2026) ##
### Kyoto
# Skills
Ignored
## ship-it
**Description:** When asked
1. Go
## Ship it
*description*: Again
## no-description
## ${"a".repeat(81)}
Too long
# memory
## !?
Two
\`${code}
Anything else?`.replaceAll("\n", "\r\n"),
  );
  expect(agent.suggestedName).toBe("Ada");
  expect(agent.instructions).toMatchObject([
    {
      id: "instructions:INSTRUCTIONS",
      content: `Be brief.\n${code}\n# Memory\n${code}\n# Memory notes\n`,
    },
  ]);
  // "## Memory" would become "memory.md", which clashes with MEMORY.md when case is ignored, hence
  // "memory-2.md".
  expect(agent.memory.map(({ path, content }) => [path, content])).toEqual([
    ["MEMORY.md", "Likes tea.\n"],
    ["memory-2.md", "# Memory\n\nOne\n"],
    ["旅行-2026.md", "# 旅行 (2026)\n\n### Kyoto\n"],
    ["note.md", "# !?\n\nTwo\n"],
  ]);
  expect(agent.skills).toMatchObject([
    {
      id: "skills:ship-it",
      content: "---\nname: ship-it\ndescription: When asked\n---\n\n1. Go\n",
    },
    { id: "skills:ship-it-2", name: "Ship it", description: "Again" },
  ]);
  expect(agent.skipped.map(({ path }) => path)).toEqual([
    "Skills/no-description",
    `Skills/${"a".repeat(81)}`,
  ]);
});

test("a name alone is no document, and an empty section is one", () => {
  expect(["# Name\nAda", "# Memory", "Memory"].map(isAgentDocument)).toEqual([false, true, false]);
});

test("no cut leaves half a character", () => {
  // Each "𠀀" takes two code units, so only odd lengths end on a whole character: 1 + 39 × 2 = 79
  // and 1 + 29 × 2 = 59.
  const long = `a${"𠀀".repeat(50)}`;
  const { suggestedName, memory } = parseAgentDocument(`# Name\n${long}\n# Memory\n## ${long}\nx`);
  expect([suggestedName, memory[0]?.path]).toEqual([long.slice(0, 79), `${long.slice(0, 59)}.md`]);
});

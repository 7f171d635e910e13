/*
 * Merges imported instructions into one text, persona first. Items are grouped by role, lose a
 * heading that only repeats their file name, and are joined by blank lines in their given order.
 */
import type { AgentImportInstruction } from "#contract/work/import-plan.ts";
import { withLineFeeds } from "./sources/items.ts";

export const IMPORTED_INSTRUCTION_HEADINGS = {
  persona: "Persona",
  working: "Working instructions",
} as const;

type Instruction = Pick<AgentImportInstruction, "title" | "content" | "role">;

/** A heading such as "# SOUL.md - Who you are" names a file that the bot doesn't have. */
function withoutFileHeading({ title, content }: Instruction): string {
  const text = withLineFeeds(content).trim();
  // Only a first-level heading on the first line counts. For the title "docs/SOUL.md", "# SOUL.md
  // - Who you are\nBe kind" becomes "Be kind".
  const [line = "", heading] = /^#[^\S\n]+([^\n]*)/.exec(text) ?? [];
  const fileName = title.slice(title.lastIndexOf("/") + 1);
  return heading?.startsWith(fileName) ? text.slice(line.length).trim() : text;
}

export function combineImportedInstructions(items: readonly Instruction[]): string {
  const textOfRole = (role: Instruction["role"]) =>
    items
      .filter((item) => item.role === role)
      .map(withoutFileHeading)
      .filter((text) => text !== "")
      .join("\n\n");
  const persona = textOfRole("persona");
  const working = textOfRole("working");
  // Headings only serve to tell two parts apart: a single part stays bare, and none gives an empty
  // string.
  if (!persona || !working) return persona || working;
  const headings = IMPORTED_INSTRUCTION_HEADINGS;
  return [`# ${headings.persona}`, persona, `# ${headings.working}`, working].join("\n\n");
}

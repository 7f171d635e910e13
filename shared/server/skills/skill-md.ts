/*
 * Converts between the text of a SKILL.md and its parts. Reading reports problems as an error
 * value, while building throws them, and both apply the same length limits to trimmed names and
 * descriptions. Text written by buildSkillMd is meant to be accepted by parseSkillMd, so the two
 * must change together.
 */
import {
  type FrontMatter,
  type FrontMatterValue,
  parseSimpleYamlObject,
} from "./read-front-matter.ts";
import { formatYamlLine } from "./write-front-matter.ts";

export const SKILL_NAME_MAX_LENGTH = 80;
export const SKILL_DESCRIPTION_MAX_LENGTH = 2000;

export interface ParsedSkillMd {
  name: string;
  description: string;
  body: string;
  /** Deeper levels are read flat. To keep them, store the text and don't build it again. */
  frontmatter: FrontMatter;
}

export interface SkillParts {
  name: string;
  description: string;
  body: string;
  frontmatter?: Readonly<Record<string, unknown>> | undefined;
}

/**
 * Takes off one line end only; further empty lines belong to the body.
 */
const withoutLeadingLineEnd = (text: string) => text.replace(/^\r?\n/, "");

/**
 * A name written as 1.5 or true counts as text, but a list or mapping becomes "" and is then
 * reported as missing.
 */
function textOf(value: FrontMatterValue | undefined): string {
  return value === undefined || typeof value === "object" ? "" : String(value).trim();
}

function lengthIssue(name: string, description: string): string | undefined {
  if (name.length > SKILL_NAME_MAX_LENGTH) {
    return `Skill name must be at most ${SKILL_NAME_MAX_LENGTH} characters.`;
  }
  if (description.length > SKILL_DESCRIPTION_MAX_LENGTH) {
    return `Skill description must be at most ${SKILL_DESCRIPTION_MAX_LENGTH} characters.`;
  }
  return undefined;
}

export function parseSkillMd(text: string): ParsedSkillMd | { error: string } {
  // The match is lazy, so the first later line that begins with "---" closes the front matter, and
  // such lines in the body do no harm.
  const head = /^\uFEFF?---\r?\n(.*?)\r?\n---(?:\r?\n)?/s.exec(text);
  if (!head) return { error: "SKILL.md must start with YAML frontmatter (--- ... ---)." };
  let frontmatter: FrontMatter;
  try {
    frontmatter = parseSimpleYamlObject(head[1] ?? "");
  } catch (error) {
    const message = error instanceof Error ? error.message : "";
    return { error: message || "Invalid SKILL.md frontmatter." };
  }
  const name = textOf(frontmatter["name"]);
  const description = textOf(frontmatter["description"]);
  if (!name) return { error: "SKILL.md frontmatter requires name." };
  if (!description) return { error: "SKILL.md frontmatter requires description." };
  // Runs after both values are known to be present; if both are too long, only the name is
  // reported.
  const error = lengthIssue(name, description);
  if (error) return { error };
  const body = withoutLeadingLineEnd(text.slice(head[0].length));
  return { name, description, body, frontmatter };
}

/** Throws an error for the user when the name or the description is missing or too long. */
export function buildSkillMd(parts: SkillParts): string {
  const name = parts.name.trim();
  const description = parts.description.trim();
  if (!name) throw new Error("Skill name is required.");
  if (!description) throw new Error("Skill description is required.");
  const issue = lengthIssue(name, description);
  if (issue) throw new Error(issue);
  // A name or description in the extra fields is dropped in favour of the explicit parts. Sorting
  // makes the output independent of the order in which fields were added.
  const others = Object.entries(parts.frontmatter ?? {})
    .filter(([key]) => key !== "name" && key !== "description")
    .toSorted(([a], [b]) => a.localeCompare(b));
  const lines = [...Object.entries({ name, description }), ...others].map((entry) =>
    formatYamlLine(...entry),
  );
  const body = withoutLeadingLineEnd(parts.body);
  // Puts an empty line before the body unless it still begins with one: "Go" and "\nGo" give the
  // same text.
  return `---\n${lines.join("\n")}\n---\n${body.startsWith("\n") ? "" : "\n"}${body}`;
}

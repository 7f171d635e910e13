/*
 * Reads the Markdown document that an assistant writes about itself into a parsed agent. The text
 * is split once into its top sections, and each section then has its own reading: the first line
 * of the name, the instructions as one item, and memory and skills by their "## " parts. Repeated
 * headings get numbered paths and ids, and parts that make no valid skill are reported as skipped.
 */
import { BOT_NAME_MAX_LENGTH } from "#contract/text-limits.ts";
import type { AgentImportMemory } from "#contract/work/import-plan.ts";
import { truncatePlainText } from "../../../text/plain-text.ts";
import { buildSkillMd } from "../../skills/skill-md.ts";
import { freeName } from "../free-name.ts";
import { documentSections, type Section, sectionText, subsections } from "./document-sections.ts";
import { instructionItem, memoryItem, type ParsedAgent } from "./items.ts";
import { type FoundSkills, SKILL_ID_PREFIX, skillItem } from "./skill-items.ts";

const MAX_SLUG_LENGTH = 60;
const MAIN_MEMORY = "MEMORY.md";

/** "Description:", also in bold with the colon inside or outside the marks. */
const descriptionLabel = /^(?:([*_]+)description\s*:\1|[*_]*description[*_]*\s*:)/i;

/** Whether the text is an assistant's answer to `AGENT_IMPORT_PROMPT`. */
export function isAgentDocument(text: string): boolean {
  return [...documentSections(text).keys()].some((name) => name !== "name");
}

function slug(heading: string): string {
  // Keeps letters and digits of any script: "Ship it!" gives "ship-it", and a heading of mere
  // punctuation gives "note".
  const words = heading.toLowerCase().match(/[\p{L}\p{N}]+/gu) ?? [];
  return truncatePlainText(words.join("-"), MAX_SLUG_LENGTH) || "note";
}

function memoryFiles(section: Section | undefined): AgentImportMemory[] {
  const [lead, ...topics] = subsections(section?.lines ?? []);
  const general = sectionText(lead.lines);
  // The main name is reserved only if text stands before the first topic. Otherwise a topic called
  // "Memory" may take "memory.md" itself.
  const used = new Set(general ? [MAIN_MEMORY.toLowerCase()] : []);
  const files = general ? [memoryItem(MAIN_MEMORY, MAIN_MEMORY, MAIN_MEMORY, general)] : [];
  for (const { heading, lines } of topics) {
    const text = sectionText(lines);
    // Skipped before a name is given out, so an empty topic uses up no number.
    if (!text) continue;
    const path = freeName(`${slug(heading)}.md`, used, ".md");
    // The heading goes back into the text because the slug loses its case and punctuation.
    files.push(memoryItem(path, heading, path, `# ${heading}\n\n${text}`));
  }
  return files;
}

/** Nothing when the heading is no valid name, or the first line no valid description. */
function skillText({ heading, lines }: Section): string | undefined {
  // The first line, less its label, is the description, and the rest is the body.
  const [first = "", ...steps] = sectionText(lines).split("\n");
  const description = first.replace(descriptionLabel, "");
  try {
    return `${buildSkillMd({ name: heading, description, body: steps.join("\n").trim() })}\n`;
  } catch {
    return undefined;
  }
}

function skillDocuments(section: Section | undefined): FoundSkills {
  const found: FoundSkills = { skills: [], skipped: [] };
  if (!section) return found;
  const slugs = new Set<string>();
  const newId = (heading: string) => SKILL_ID_PREFIX + freeName(slug(heading), slugs, "");
  // The first part is the text before any "## ", which belongs to no skill.
  for (const part of subsections(section.lines).slice(1)) {
    const text = skillText(part);
    // An id is taken only for a part that gave a text, so a part rejected by skillText leaves no
    // gap in the numbers.
    const skill = text === undefined ? undefined : skillItem(newId(part.heading), text);
    if (skill) found.skills.push(skill);
    else
      found.skipped.push({ path: `${section.heading}/${part.heading}`, reason: "invalid_skill" });
  }
  return found;
}

export function parseAgentDocument(text: string): ParsedAgent {
  const sections = documentSections(text);
  const [name = ""] = sectionText(sections.get("name")?.lines).split("\n");
  // The heading keeps the case that the document gave it, while the lookup uses lower case.
  const { heading = "", lines } = sections.get("instructions") ?? {};
  const instructions = sectionText(lines);
  return {
    suggestedName: truncatePlainText(name.trim(), BOT_NAME_MAX_LENGTH),
    suggestedDescription: "",
    instructions: instructions ? [instructionItem(heading, instructions, { role: "working" })] : [],
    memory: memoryFiles(sections.get("memory")),
    ...skillDocuments(sections.get("skills")),
  };
}

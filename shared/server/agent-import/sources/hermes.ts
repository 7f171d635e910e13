/*
 * Turns the files of a Hermes home into one parsed agent. The files first pass through `fileMap`,
 * which leaves private paths out, and the manifest then tells which skills are built in.
 * `skillItems` reads the skills, and `parseHermes` moves the built-in ones from the offered list
 * to the skipped list.
 */
import type { AgentImportFile } from "#contract/work/import-files.ts";
import type { AgentImportSkill } from "#contract/work/import-plan.ts";
import {
  BUNDLED_MANIFEST,
  HERMES_INSTRUCTION_FILES,
  HERMES_MEMORY_FILES,
  skillFolderName,
} from "../home-paths.ts";
import {
  byPath,
  fileMap,
  instructionItem,
  memoryItem,
  type ParsedAgent,
  type SkillFileLists,
  type Skipped,
  withLineFeeds,
} from "./items.ts";
import { SKILL_ID_PREFIX, skillItems } from "./skill-items.ts";
import { isHermesDefault } from "./stock-files.ts";

/** In lower case. Each line of the manifest is a name, and may go on after a colon. */
export function bundledSkillNames(manifest: string): Set<string> {
  // Only the part before the first colon counts, so "Maps: 1a2b" gives "maps". Trimming also takes
  // the carriage return off a line without a colon.
  const names = manifest.split("\n").map((line) => line.replace(/:.*/s, "").trim().toLowerCase());
  return new Set(names.filter((name) => name !== ""));
}

/** Hermes parts its memories by lines that hold "§". Here they become paragraphs. */
function hermesEntries(text: string): string {
  // Starts with one open entry, so that text before the first "§" has a place to go.
  const entries: string[][] = [[]];
  for (const line of withLineFeeds(text).split("\n")) {
    if (line.trim() === "§") entries.push([]);
    else entries.at(-1)?.push(line);
  }
  const paragraphs = entries
    .map((lines) => lines.join("\n").trim())
    .filter((entry) => entry !== "");
  // Each entry ends in a line feed and the join adds another, which makes the blank line between
  // paragraphs. No entries give "", and the caller then makes no memory item.
  return paragraphs.map((entry) => `${entry}\n`).join("\n");
}

const pathOf = ({ id }: AgentImportSkill) => id.slice(SKILL_ID_PREFIX.length);

export function parseHermes(
  homeFiles: readonly AgentImportFile[],
  skillFiles: SkillFileLists = {},
): ParsedAgent {
  const files = fileMap(homeFiles);
  const bundled = bundledSkillNames(files.get(BUNDLED_MANIFEST) ?? "");
  // Either name is enough: a skill titled "Atlas" in a folder `maps` is still built in when the
  // manifest lists "Maps".
  const isBuiltIn = (skill: AgentImportSkill) =>
    bundled.has(skill.title.toLowerCase()) || bundled.has(skillFolderName(pathOf(skill)));
  const { skills, skipped } = skillItems(files, skillFiles);
  const builtIn = skills
    .filter(isBuiltIn)
    .map((skill): Skipped => ({ path: pathOf(skill), reason: "builtin" }));
  return {
    suggestedName: "Hermes",
    suggestedDescription: "",
    instructions: HERMES_INSTRUCTION_FILES.flatMap(({ path, role }) => {
      const text = files.get(path);
      if (!text?.trim()) return [];
      const stock = role === "persona" && isHermesDefault(text);
      return [instructionItem(path, text, { role, stock })];
    }),
    memory: HERMES_MEMORY_FILES.flatMap(({ path, storedAs }) => {
      const entries = hermesEntries(files.get(path) ?? "");
      return entries ? [memoryItem(path, path, storedAs, entries)] : [];
    }),
    skills: skills.filter((skill) => !isBuiltIn(skill)),
    skipped: [...skipped, ...builtIn].toSorted(byPath),
  };
}

/*
 * Collects what a skill asks of its computer from the places where OpenClaw and Hermes skills
 * declare it. `skillRequirements` follows the fixed field paths through the front matter, and
 * gives the distinct names and whether Linux is ruled out.
 */
import { isRecord } from "#contract/record.ts";
import { fieldAt, listOf, textOf } from "../fields.ts";
import { readYaml } from "../read-yaml.ts";

const requirementFields = [
  ["metadata", "openclaw", "requires", "bins"],
  ["metadata", "openclaw", "requires", "anyBins"],
  ["metadata", "openclaw", "requires", "env"],
  ["metadata", "openclaw", "requires", "config"],
  ["prerequisites", "commands"],
  ["required_environment_variables"],
  ["metadata", "hermes", "requires_toolsets"],
];

/**
 * Each field is judged by itself, so a single list without Linux is enough to rule the skill out.
 */
const platformFields = [["metadata", "openclaw", "os"], ["os"], ["platforms"]];

/**
 * A string is one name and a record gives its keys. List items may be texts or records with a
 * `name`; other items are dropped.
 */
function namesIn(value: unknown): string[] {
  if (typeof value === "string") return [value];
  if (isRecord(value)) return Object.keys(value);
  return listOf(value).flatMap((item) => textOf(item) ?? textOf(fieldAt(item, "name")) ?? []);
}

/** Bots' computers run Linux. */
function excludesLinux(platforms: unknown[]): boolean {
  // An empty list sets no limit. [macos] excludes Linux, [darwin, Linux] doesn't.
  return platforms.length > 0 && !platforms.some((name) => textOf(name)?.toLowerCase() === "linux");
}

/** Reads the front matter as full YAML, since requirements lie deeper than `parseSkillMd` sees. */
export function skillRequirements(text: string): { names: string[]; otherPlatform: boolean } {
  // A text without front matter is read as empty YAML.
  const frontMatter = readYaml(/^---\n(.*?)\n---/s.exec(text)?.[1] ?? "");
  const names = requirementFields
    .flatMap((path) => namesIn(fieldAt(frontMatter, ...path)))
    .map((name) => name.trim())
    .filter((name) => name !== "");
  const platforms = platformFields.map((path) => listOf(fieldAt(frontMatter, ...path)));
  return { names: [...new Set(names)], otherPlatform: platforms.some(excludesLinux) };
}

/*
 * Holds the shapes and small builders that the source parsers share. `fileMap` is the way in, and
 * the item builders give instructions and memories their ids and defaults.
 */
import type { AgentImportFile } from "#contract/work/import-files.ts";
import type {
  AgentImportInstruction,
  AgentImportMemory,
  AgentImportPlan,
} from "#contract/work/import-plan.ts";
import { isPrivatePath } from "../home-paths.ts";

/** What the reader of a source finds. */
export type ParsedAgent = Pick<
  AgentImportPlan,
  "suggestedName" | "suggestedDescription" | "instructions" | "memory" | "skills" | "skipped"
>;

export type Skipped = AgentImportPlan["skipped"][number];

/** By the home path of a SKILL.md: the other files of its folder. */
export type SkillFileLists = Readonly<Record<string, readonly string[]>>;

/**
 * Handles both "\r\n" and a lone "\r", so later code can split on "\n" alone.
 */
export const withLineFeeds = (text: string) => text.replace(/\r\n?/g, "\n");

export const withoutByteOrderMark = (text: string) => text.replace(/^\uFEFF/, "");

/**
 * Compares code units rather than using a locale, so the order is the same on every machine.
 */
export function byPath(a: { path: string }, b: { path: string }): number {
  return a.path < b.path ? -1 : a.path > b.path ? 1 : 0;
}

export function fileMap(files: readonly AgentImportFile[]): Map<string, string> {
  // Private paths go here, before a parser can look them up.
  const open = files.filter(({ path }) => !isPrivatePath(path));
  return new Map(open.map(({ path, content }) => [path, content]));
}

export function instructionItem(
  title: string,
  content: string,
  fields: Partial<Pick<AgentImportInstruction, "role" | "stock" | "mentions">>,
): AgentImportInstruction {
  const defaults = { role: "working", stock: false } as const;
  // `fields` is spread last so that it overrides the defaults.
  return { id: `instructions:${title}`, title, content, ...defaults, mentions: [], ...fields };
}

export function memoryItem(
  key: string,
  title: string,
  path: string,
  content: string,
): AgentImportMemory {
  // `key` is separate from `path` because Hermes stores a memory under another path than the one
  // it was read from.
  return { id: `memory:${key}`, title, path, spacePath: path, content, stock: false };
}

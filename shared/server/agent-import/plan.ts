/*
 * Builds an import plan from uploaded texts. A single file that reads as an agent document goes
 * straight to its parser. Everything else is treated as a home: the folder is chosen, its texts
 * are prepared, the source is detected, and the parser of that source takes over. Both roads end
 * in assemblePlan, which flags texts that look like they hold a key and gives out free names. A
 * finished plan can go through resolveAgentImportNames again with the names that a space already
 * uses.
 */
import type { AgentImportSource } from "#contract/work/agent-import.ts";
import type { AgentImportFile } from "#contract/work/import-files.ts";
import type { AgentImportPlan } from "#contract/work/import-plan.ts";
import { skillNameKey } from "../skills/catalog.ts";
import { renameSkillMd } from "../skills/rename-skill.ts";
import { AGENT_IMPORT_CONFIG_FILES } from "./config/config-files.ts";
import { prepareAgentImportFiles, type SecretsChoice } from "./config/prepare-files.ts";
import { looksLikeCredential } from "./credentials.ts";
import { agentImportFolder, bundledManifestPath, type FolderChoice } from "./folder-choice.ts";
import { freeName } from "./free-name.ts";
import { HERMES_MEMORY_FILES, isAgentImportCandidate } from "./home-paths.ts";
import { isAgentDocument, parseAgentDocument } from "./sources/agent-document.ts";
import { bundledSkillNames, parseHermes } from "./sources/hermes.ts";
import type { ParsedAgent, SkillFileLists } from "./sources/items.ts";
import { parseOpenClaw } from "./sources/openclaw.ts";

export const AGENT_IMPORT_NOT_FOUND = "No OpenClaw, Hermes or agent document found.";

export interface AgentHome {
  source: Exclude<AgentImportSource, "document">;
  root: string;
  /** The prepared texts by their home paths. */
  files: Map<string, string>;
}

const hermesOnlyFiles = new Set([
  ...HERMES_MEMORY_FILES.map(({ path }) => path),
  "HERMES.md",
  ".hermes.md",
  "config.yaml",
]);

/**
 * Hermes is tested first because both programs use SOUL.md and AGENTS.md. A home with just those
 * two counts as OpenClaw unless its root is ".hermes". Without a Hermes sign or any ".md" file
 * there is no source.
 */
function detectSource(homes: readonly string[], root: string): AgentHome["source"] | undefined {
  if (root === ".hermes" || homes.some((home) => hermesOnlyFiles.has(home))) return "hermes";
  return homes.some((home) => home.endsWith(".md")) ? "openclaw" : undefined;
}

/**
 * Needs two passes: the list of built-in skills can be found only once the home is known, and only
 * its names tell which skills the second pass has to leave out.
 */
function chooseFolder(texts: ReadonlyMap<string, string>): FolderChoice {
  const paths = [...texts.keys()];
  const choice = agentImportFolder(paths);
  const manifest = bundledManifestPath(choice);
  if (manifest === undefined) return choice;
  return agentImportFolder(paths, { bundledSkills: bundledSkillNames(texts.get(manifest) ?? "") });
}

export function readAgentImportFolder(
  uploaded: readonly AgentImportFile[],
  options?: SecretsChoice,
): AgentHome | null {
  const texts = new Map(uploaded.map(({ path, content }) => [path, content]));
  const { root, files: chosen } = chooseFolder(texts);
  // Turns the choice round, from archive path to home path into home path to text, because the
  // later steps know only home paths.
  const byHome = new Map([...chosen].map(([path, home]) => [home, texts.get(path) ?? ""]));
  const files = prepareAgentImportFiles(byHome, options);
  const source = detectSource([...files.keys()], root);
  return source ? { source, root, files } : null;
}

/**
 * Adds the answer to `used`, so calls that share one set can't return the same path twice.
 */
export function freeAgentImportMemoryPath(path: string, used: Set<string>): string {
  return freeName(path, used, ".md");
}

/** Starts from each item's own path and title, so a plan can be resolved for another space again. */
export function resolveAgentImportNames(
  plan: AgentImportPlan,
  existing: { spaceMemoryPaths: readonly string[]; skillNames: readonly string[] },
): AgentImportPlan {
  // freeName looks names up in lower case, so the taken ones must be stored that way.
  const usedPaths = new Set(existing.spaceMemoryPaths.map((path) => path.toLowerCase()));
  const usedNames = new Set(existing.skillNames.map(skillNameKey));
  return {
    ...plan,
    memory: plan.memory.map((item) => ({
      ...item,
      spacePath: freeAgentImportMemoryPath(item.path, usedPaths),
    })),
    skills: plan.skills.map((skill) => {
      // Counts from the title and not from the last name, so suffixes don't pile up: "ship"
      // becomes "ship-2" where "ship" is taken, and "ship" again in a space without it.
      const name = freeName(skill.title, usedNames, "");
      if (name === skill.name) return skill;
      return { ...skill, name, content: renameSkillMd(skill.content, name) };
    }),
  };
}

/**
 * Only marks the item and leaves its text as it is. Title and description are searched too, since
 * a key can stand there as well.
 */
function flagKey<Item extends { title: string; content: string; description?: string }>(
  item: Item,
): Item {
  const texts = [item.content, item.title, item.description ?? ""];
  return texts.some(looksLikeCredential) ? { ...item, containsKey: true } : item;
}

function assemblePlan(source: AgentImportSource, agent: ParsedAgent): AgentImportPlan {
  const plan = {
    source,
    ...agent,
    instructions: agent.instructions.map(flagKey),
    memory: agent.memory.map(flagKey),
    skills: agent.skills.map(flagKey),
    model: null,
    mcpServers: [],
    routines: [],
    apiKeys: [],
  };
  // Even with nothing taken yet, this numbers the names that repeat within the import itself.
  return resolveAgentImportNames(plan, { spaceMemoryPaths: [], skillNames: [] });
}

/** A lone SOUL.md or SKILL.md belongs to a home, whatever its headings are. */
function isHomeText(path: string): boolean {
  // Tries every tail of the path, since the file may come with folders above its home:
  // "backup/SOUL.md" is tested whole and then as "SOUL.md".
  const segments = path.split("/");
  return segments
    .map((_, start) => segments.slice(start).join("/"))
    .some((tail) => isAgentImportCandidate(tail) && !AGENT_IMPORT_CONFIG_FILES.has(tail));
}

export function parseAgentImport(
  uploaded: readonly AgentImportFile[],
  skillFiles: SkillFileLists = {},
): AgentImportPlan | { error: string } {
  const only = uploaded.length === 1 ? uploaded[0] : undefined;
  if (only && !isHomeText(only.path) && isAgentDocument(only.content)) {
    return assemblePlan("document", parseAgentDocument(only.content));
  }
  // Provider keys are left out here, so the parsers never get them from the secret files.
  const home = readAgentImportFolder(uploaded, { includeSecrets: false });
  if (!home) return { error: AGENT_IMPORT_NOT_FOUND };
  const files = [...home.files].map(([path, content]) => ({ path, content }));
  const agent =
    home.source === "hermes"
      ? parseHermes(files, skillFiles)
      : parseOpenClaw(files, home.root, skillFiles);
  // A home that has only settings gives the same error as no home at all.
  const isEmpty = agent.instructions.length + agent.memory.length + agent.skills.length === 0;
  return isEmpty ? { error: AGENT_IMPORT_NOT_FOUND } : assemblePlan(home.source, agent);
}

/*
 * Decides from a path alone whether a file of an agent's home takes part in an import. Fixed lists
 * cover the files with set names, and patterns cover daily memory and skills. The lists also carry
 * roles and storage names, and isAgentImportCandidate joins them with the patterns into one
 * answer. Matching respects case and expects paths already relative to the home.
 */
import { AGENT_IMPORT_CONFIG_FILES } from "./config/config-files.ts";

/* A home path is relative to the agent's home folder: "SOUL.md", "memories/MEMORY.md". */

export const OPENCLAW_INSTRUCTION_FILES = [
  { path: "SOUL.md", role: "persona" },
  { path: "AGENTS.md", role: "working" },
] as const;
export const OPENCLAW_IDENTITY_FILE = "IDENTITY.md";
export const OPENCLAW_MEMORY_FILES = ["MEMORY.md", "USER.md"];
export const OPENCLAW_RUNTIME_FILES = ["TOOLS.md", "HEARTBEAT.md", "BOOTSTRAP.md", "BOOT.md"];

export const HERMES_INSTRUCTION_FILES = [
  { path: "SOUL.md", role: "persona" },
  { path: "AGENTS.md", role: "working" },
  { path: "HERMES.md", role: "working" },
  { path: ".hermes.md", role: "working" },
] as const;
export const HERMES_MEMORY_FILES = [
  { path: "memories/MEMORY.md", storedAs: "MEMORY.md" },
  { path: "memories/USER.md", storedAs: "USER.md" },
];

/** Hermes's list of the skills that come with it. */
export const BUNDLED_MANIFEST = "skills/.bundled_manifest";

/**
 * SOUL.md and AGENTS.md stand in both instruction lists, and the set merges them.
 */
export const KNOWN_HOME_FILES: ReadonlySet<string> = new Set([
  ...[...OPENCLAW_INSTRUCTION_FILES, ...HERMES_INSTRUCTION_FILES].map(({ path }) => path),
  OPENCLAW_IDENTITY_FILE,
  ...OPENCLAW_MEMORY_FILES,
  ...OPENCLAW_RUNTIME_FILES,
  ...HERMES_MEMORY_FILES.map(({ path }) => path),
]);

const dependencyFolders = new Set(["node_modules", ".git", ".venv", "venv", "site-packages"]);

/** Nothing in there is the agent's own, whatever it is called. */
export function isInDependencies(path: string): boolean {
  return path.split("/").some((segment) => dependencyFolders.has(segment));
}

export function isSkillPath(path: string): boolean {
  // One to four folders must lie between "skills/" and the file: "skills/dev/ship/SKILL.md"
  // matches, "skills/SKILL.md" doesn't.
  return /^(?:\.agents\/)?skills\/(?:[^/]+\/){1,4}SKILL\.md$/.test(path) && !isInDependencies(path);
}

/** In lower case, as the names of built-in skills are. */
export function skillFolderName(skillPath: string): string {
  // "skills/dev/Ship/SKILL.md" gives "ship", the folder right above the file.
  return skillPath.split("/").at(-2)?.toLowerCase() ?? "";
}

export function isPrivatePath(path: string): boolean {
  // Takes the folder itself or anything below it, so "logs/a.md" matches and "logs.md" doesn't.
  return /^(?:sessions|logs|cron|credentials)(?:\/|$)/.test(path);
}

export function isOpenClawDailyMemory(path: string): boolean {
  return /^memory\/[^/]+\.md$/.test(path);
}

export function isAgentImportCandidate(path: string): boolean {
  if (AGENT_IMPORT_CONFIG_FILES.has(path)) return true;
  if (isPrivatePath(path)) return false;
  return KNOWN_HOME_FILES.has(path) || isOpenClawDailyMemory(path) || isSkillPath(path);
}

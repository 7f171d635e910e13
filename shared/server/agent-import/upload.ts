import {
  AGENT_IMPORT_MAX_FILE_LENGTH,
  AGENT_IMPORT_MAX_FILES,
  AGENT_IMPORT_MAX_TOTAL_LENGTH,
  type AgentImportFile,
  isAgentImportPath,
} from "#contract/work/import-files.ts";
import { AgentImportArchiveError } from "./archive/limits.ts";
import { isAgentImportSecretFile } from "./config/config-files.ts";
import { prepareAgentImportFiles, type SecretsChoice } from "./config/prepare-files.ts";
import { agentImportFolder, bundledManifestPath } from "./folder-choice.ts";
import { isInDependencies, isSkillPath } from "./home-paths.ts";
import { bundledSkillNames } from "./sources/hermes.ts";

export interface SelectedEntry extends AgentImportFile {
  home: string;
}

type SizeOf = (path: string) => number | undefined;

/** The limits count characters, and sizes count bytes of UTF-8. */
const MAX_BYTES_PER_CHARACTER = 4;
const MAX_LISTED_SKILL_FILES = 200;

function checkSizes(paths: readonly string[], size: SizeOf | undefined) {
  const lengths = paths.map((path) => (size?.(path) ?? 0) / MAX_BYTES_PER_CHARACTER);
  if (
    paths.length > AGENT_IMPORT_MAX_FILES ||
    lengths.some((length) => length > AGENT_IMPORT_MAX_FILE_LENGTH) ||
    lengths.reduce((total, length) => total + length, 0) > AGENT_IMPORT_MAX_TOTAL_LENGTH
  ) {
    throw new AgentImportArchiveError("too_large");
  }
}

/** Reads what an import takes. Built-in skills and unwanted secret files are never read. */
export async function chooseAgentImportFiles(
  paths: readonly string[],
  read: (path: string) => string | Promise<string>,
  { size, includeSecrets }: SecretsChoice & { size?: SizeOf } = {},
): Promise<{ entries: SelectedEntry[]; hasSecretFiles: boolean }> {
  let choice = agentImportFolder(paths);
  const manifest = bundledManifestPath(choice);
  if (manifest !== undefined) {
    checkSizes([manifest], size);
    choice = agentImportFolder(paths, { bundledSkills: bundledSkillNames(await read(manifest)) });
  }
  const chosen = [...choice.files];
  const kept = chosen.filter(([, home]) => includeSecrets || !isAgentImportSecretFile(home));
  const keptPaths = kept.map(([path]) => path);
  checkSizes(keptPaths, size);
  const reads = kept.map(async ([path, home]) => ({ path, home, content: await read(path) }));
  return {
    entries: await Promise.all(reads),
    hasSecretFiles: chosen.some(([, home]) => isAgentImportSecretFile(home)),
  };
}

/** What goes to the server: settings only in their reduced form, and secrets only when wanted. */
export function agentImportUpload(
  entries: readonly SelectedEntry[],
  options?: SecretsChoice,
): AgentImportFile[] {
  // One path that the server refuses, such as settings inside a workspace, would fail them all.
  const accepted = entries.filter(({ path }) => isAgentImportPath(path));
  const texts = new Map(accepted.map(({ home, content }) => [home, content]));
  const prepared = prepareAgentImportFiles(texts, options);
  return accepted.flatMap(({ path, home }) => {
    const content = prepared.get(home);
    return content === undefined ? [] : [{ path, content }];
  });
}

/** By the home path of each SKILL.md: what else its folder holds. */
export function agentImportSkillFiles(
  paths: readonly string[],
  files: Iterable<readonly [path: string, home: string]>,
): Record<string, string[]> {
  const folders = new Map<string, { home: string; others: string[] }>();
  let deepest = 0;
  for (const [path, home] of files) {
    if (!isSkillPath(home)) continue;
    folders.set(path.slice(0, -"SKILL.md".length), { home, others: [] });
    deepest = Math.max(deepest, path.split("/").length - 1);
  }
  // Each path looks up its own folders, so the cost doesn't grow with skills times paths.
  for (const path of paths) {
    // Hundreds of them would push the skill's own scripts, which people are warned of, off its list.
    if (isInDependencies(path)) continue;
    let folder = "";
    for (const segment of path.split("/", deepest)) {
      folder += `${segment}/`;
      const others = path.startsWith(folder) ? folders.get(folder)?.others : undefined;
      const name = path.slice(folder.length);
      if (others && others.length < MAX_LISTED_SKILL_FILES && name !== "SKILL.md")
        others.push(name);
    }
  }
  const listed = [...folders.values()].filter(({ others }) => others.length > 0);
  return Object.fromEntries(listed.map(({ home, others }) => [home, others]));
}

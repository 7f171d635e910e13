import { AGENT_IMPORT_CONFIG_FILES } from "./config/config-files.ts";
import {
  BUNDLED_MANIFEST,
  isAgentImportCandidate,
  isSkillPath,
  KNOWN_HOME_FILES,
  skillFolderName,
} from "./home-paths.ts";

export interface FolderChoice {
  /** The chosen workspace, or else the folder that holds everything, or "". */
  root: string;
  /** From each chosen file's path in the archive to its home path. */
  files: Map<string, string>;
}

/** A path in the archive, and the same path seen from a folder further down. */
type Placed = readonly [path: string, relative: string];

const neverRoots = new Set(["skills", "memory", "memories", ".agents"]);
const homeMarkers = new Set(["openclaw.json", "SOUL.md", "IDENTITY.md", "HERMES.md", ".hermes.md"]);

/** macOS puts a twin of nearly every file into its archives: "__MACOSX/home/._SOUL.md". */
const isMacMetadata = (path: string) => /^__MACOSX\/|(?:^|\/)(?:\._[^/]*|\.DS_Store)$/.test(path);

const firstSegment = (path: string) => path.split("/", 1)[0] ?? "";
const belowFirstSegment = (path: string) => path.slice(path.indexOf("/") + 1);

function inside(files: readonly Placed[], folder: string): Placed[] {
  return files
    .filter(([, relative]) => relative.startsWith(`${folder}/`))
    .map(([path, relative]) => [path, belowFirstSegment(relative)]);
}

function commonRoot(paths: readonly string[]): string {
  const root = firstSegment(paths[0] ?? "");
  return !neverRoots.has(root) && paths.every((path) => path.startsWith(`${root}/`)) ? root : "";
}

function workspacesOf(files: readonly Placed[]): string[] {
  const names = files
    .map(([, relative]) => relative)
    .filter((path) => /^workspace(?:-[^/]+)?\//.test(path))
    .filter((path) => isAgentImportCandidate(belowFirstSegment(path)))
    .map(firstSegment);
  return [...new Set(names)];
}

/** Finds the agent's home among the paths of an archive or a folder, and the files to take. */
export function agentImportFolder(
  listed: readonly string[],
  { bundledSkills }: { bundledSkills?: ReadonlySet<string> } = {},
): FolderChoice {
  const isWanted = ([, home]: Placed) =>
    isAgentImportCandidate(home) &&
    !(isSkillPath(home) && bundledSkills?.has(skillFolderName(home)));

  const paths = listed.filter((path) => !isMacMetadata(path));
  const root = commonRoot(paths);
  const files = paths.map((path): Placed => [path, root ? belowFirstSegment(path) : path]);
  const workspaces = workspacesOf(files);
  const isHome = files.some(
    ([, path]) => KNOWN_HOME_FILES.has(path) || path.startsWith("memories/"),
  );
  if (isHome || workspaces.length === 0) return { root, files: new Map(files.filter(isWanted)) };

  const workspace = workspaces.find((name) => name === "workspace" || workspaces.length === 1);
  if (workspace === undefined) return { root, files: new Map() };
  const own = inside(files, workspace).filter(isWanted);
  const taken = new Set(own.map(([, home]) => home));
  const shared = files.filter(([, home]) => isSharedByWorkspaces(home) && !taken.has(home));
  return { root: workspace, files: new Map([...own, ...shared]) };
}

function isSharedByWorkspaces(path: string): boolean {
  return AGENT_IMPORT_CONFIG_FILES.has(path) || (path.startsWith("skills/") && isSkillPath(path));
}

/** Where the list of built-in skills lies, if the home has one. */
export function bundledManifestPath({ files }: FolderChoice): string | undefined {
  return [...files].find(([, home]) => home === BUNDLED_MANIFEST)?.[0];
}

export function isAgentHome(paths: readonly string[]): boolean {
  if (paths.some((path) => /^\.(?:openclaw|hermes)\//.test(path))) return true;
  return [...agentImportFolder(paths).files.values()].some(
    (home) =>
      homeMarkers.has(home) ||
      home.startsWith("memories/") ||
      homeMarkers.has(belowFirstSegment(home)),
  );
}

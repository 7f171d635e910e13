/* Arguments for git. A checkout made on Windows differs only in its line ends, and is not dirty. */
const readOnly = "--no-optional-locks";
const anyLineEnds = [readOnly, "-c", "core.autocrlf=true"];

export function gitStatusArgv(): string[] {
  return [...anyLineEnds, "status", "--porcelain", "--untracked-files=no"];
}

export function gitWorktreeContentDiffArgv(): string[] {
  return [...anyLineEnds, "diff", "--name-only", "--ignore-cr-at-eol"];
}

export function gitIndexContentDiffArgv(): string[] {
  return [...anyLineEnds, "diff", "--cached", "--name-only", "--ignore-cr-at-eol"];
}

export function gitUntrackedFilesArgv(): string[] {
  return [readOnly, "ls-files", "--others", "--exclude-standard"];
}

export function parseGitNameOnly(output: string): string[] {
  const paths = output.split("\n").map((line) => line.trim());
  return paths.filter((path) => path !== "");
}

export interface GitStatus {
  clean: boolean;
  changed: string[];
}

/** Each line is two status columns, a space and a path. A rename keeps both its paths. */
export function parseGitStatusPorcelain(output: string): GitStatus {
  const paths = output.split("\n").map((line) => line.slice(3).trim());
  const changed = paths.filter((path) => path !== "");
  return { clean: changed.length === 0, changed };
}

/** The status also lists files whose content is the same, so it counts only when the diffs fail. */
export function resolveTrackedDirtyPaths(found: {
  contentDiffOk: boolean;
  contentChanged: readonly string[];
  porcelainChanged: readonly string[];
  untrackedPaths?: readonly string[];
}): { dirty: boolean; dirtyPaths: string[] } {
  const tracked = found.contentDiffOk ? found.contentChanged : found.porcelainChanged;
  const paths = new Set([...tracked, ...(found.untrackedPaths ?? [])]);
  paths.delete("");
  return { dirty: paths.size > 0, dirtyPaths: [...paths] };
}

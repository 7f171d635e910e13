/*
 * Decides whether a git checkout can be updated and lists the commands that would do it. Nothing
 * is run or read here: the caller supplies the commits and the status and gets a verdict, or names
 * a target and gets ordered steps.
 */
import type { GitStatus } from "./local-changes.ts";
import { DEFAULT_UPDATE_REMOTE } from "./official-source.ts";
import {
  type Command,
  git,
  repointRemoteStep,
  type UpdateStep,
  updateStep,
} from "./update-step.ts";

const pnpm = (...args: string[]): Command => ({ command: "pnpm", args });
const script = (workspace: string, name: string) => pnpm("--filter", workspace, "run", name);

/**
 * Takes a full SHA-1 or SHA-256 digest, 40 or 64 hex digits in either case, with space around it
 * allowed. A short commit such as `abc1234` fails.
 */
export function isGitCommit(text: string): boolean {
  return /^(?:[0-9a-f]{40}|[0-9a-f]{64})$/i.test(text.trim());
}

/**
 * Null, undefined and an empty text all give "unknown".
 */
export function shortCommit(commit?: string | null): string {
  return commit ? commit.trim().slice(0, 7) : "unknown";
}

/**
 * For a server that runs from its own checkout. It moves to the commit that was checked, and not to
 * whatever the branch holds by the time of the fetch.
 */
export function updateSteps(update: {
  targetCommit: string;
  branch: string;
  remote?: string;
  repointRemote?: boolean;
  remoteUrl?: string;
}): UpdateStep[] {
  const { targetCommit, branch, remote = DEFAULT_UPDATE_REMOTE, repointRemote, remoteUrl } = update;
  if (!isGitCommit(targetCommit)) throw new Error("An update needs a full commit digest.");
  // The order matters: the merge needs the fetched commit, and the database client and the web app
  // are built from the merged code with its own dependencies. `--ff-only` makes the merge fail
  // where the local branch has diverged. Migrations come last, after the build.
  return [
    ...(repointRemote && remoteUrl ? [repointRemoteStep(remote, remoteUrl)] : []),
    updateStep(
      "fetch",
      "Fetch the selected branch",
      git("fetch", "--no-tags", "--prune", remote, branch),
    ),
    updateStep(
      "merge",
      "Fast-forward to the checked commit",
      git("merge", "--ff-only", targetCommit),
    ),
    updateStep("install", "Install dependencies", pnpm("install", "--frozen-lockfile")),
    updateStep("generate", "Regenerate the database client", script("@tovela/db", "generate")),
    updateStep("build", "Build the web app", script("@tovela/web", "build")),
    updateStep("migrate", "Apply database migrations", script("@tovela/db", "migrate")),
  ];
}

export type UpdateAvailability =
  | { status: "unavailable"; reason: string }
  | { status: "dirty"; changed: string[] }
  | { status: "up-to-date"; commit: string }
  | { status: "available"; commit: string; targetCommit: string; behindBy: number };

export function decideUpdateAvailability(checkout: {
  /** Why the checkout can't be updated at all. */
  checkoutReason?: string | null;
  commit?: string | null;
  targetCommit?: string | null;
  status?: GitStatus | null;
  behindBy?: number | null;
}): UpdateAvailability {
  const { checkoutReason, commit, targetCommit, status, behindBy } = checkout;
  if (checkoutReason) return { status: "unavailable", reason: checkoutReason };
  if (!commit || !targetCommit) {
    return { status: "unavailable", reason: "Could not read the current commit." };
  }
  // Local changes come before the comparison, so a changed checkout is "dirty" even at the target
  // commit. A missing status doesn't count as dirty.
  if (status && !status.clean) return { status: "dirty", changed: status.changed };
  if (commit === targetCommit) return { status: "up-to-date", commit };
  return { status: "available", commit, targetCommit, behindBy: behindBy ?? 0 };
}

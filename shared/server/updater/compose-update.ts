/*
 * Plans the update of a deployment in containers and picks how it is carried out. One function
 * chooses between ready images and a build, another finds what can execute the update, and the
 * last turns the strategy into ordered steps. The steps are returned as data, not run.
 */
import type { ServerUpdateMode, ServerUpdateStrategy } from "#contract/account/server-updates.ts";
import { composePullArgv, type ComposeTarget, composeUpArgv } from "./compose-commands.ts";
import { DEFAULT_UPDATE_BRANCH, DEFAULT_UPDATE_REMOTE } from "./official-source.ts";
import { git, repointRemoteStep, type UpdateStep, updateStep } from "./update-step.ts";

export function chooseUpdateStrategy({ official }: { official: boolean }): {
  strategy: "pull" | "build";
  reason: string;
} {
  if (official) {
    const reason =
      "Official releases are published as images, so the update is a download and restart.";
    return { strategy: "pull", reason };
  }
  const reason =
    "A fork has no published images, so the server builds this update itself. Expect minutes, not seconds.";
  return { strategy: "build", reason };
}

/**
 * The first match wins: a deployment that is switched off stays so whatever else it has, and an
 * updater sidecar goes before a checkout. A flag left out counts as false.
 */
export function resolveExecutionMode(deployment: {
  disabled?: boolean;
  hasUpdater?: boolean;
  hasCheckout?: boolean;
}): { mode: ServerUpdateMode; reason: string | null } {
  if (deployment.disabled === true) {
    return { mode: "unavailable", reason: "Self-update is switched off for this deployment." };
  }
  if (deployment.hasUpdater === true) return { mode: "sidecar", reason: null };
  if (deployment.hasCheckout === true) return { mode: "checkout", reason: null };
  const reason =
    "This deployment has neither an updater sidecar nor a git checkout, so it cannot update itself. Add the `updater` service from infra/compose/docker-compose.prod.yml.";
  return { mode: "unavailable", reason };
}

/** For a server that runs in containers. `repoUrl` and `branch` have passed `validateUpdateRequest`. */
export function composeUpdatePlan(update: {
  strategy: ServerUpdateStrategy;
  target: ComposeTarget;
  remote?: string;
  branch?: string;
  repointRemote?: boolean;
  repoUrl?: string;
}): UpdateStep[] {
  const { strategy, target, repointRemote, repoUrl } = update;
  // Any strategy but "build" pulls. The download comes first because `composeUpArgv` itself never
  // pulls.
  if (strategy !== "build") {
    return [
      updateStep("pull", "Download the new images", composePullArgv(target)),
      updateStep("recreate", "Recreate the services", composeUpArgv(target)),
    ];
  }
  const { remote = DEFAULT_UPDATE_REMOTE, branch = DEFAULT_UPDATE_BRANCH } = update;
  // Merges the remote-tracking branch, for example `up/main` for remote `up` and branch `main`,
  // which is why the fetch has to precede it. A local branch that has diverged makes the merge
  // fail.
  const merge = git("merge", "--ff-only", `${remote}/${branch}`);
  const build = composeUpArgv(target, { build: true });
  return [
    ...(repointRemote && repoUrl ? [repointRemoteStep(remote, repoUrl)] : []),
    updateStep("fetch", "Fetch the latest commits", git("fetch", remote, branch)),
    updateStep("checkout", `Check out ${branch}`, git("checkout", branch)),
    updateStep("merge", "Fast-forward to the fetched commit", merge),
    updateStep("recreate", "Build the new images and recreate the services", build),
  ];
}

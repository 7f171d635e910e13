/*
 * Checks the updater's planning, parsing and decisions by calling them with literal values and
 * comparing what comes back. Plans are flattened to command lines by `lines`, so that a step, an
 * argument or their order can't change unnoticed. Texts as git prints them go through the parsers,
 * and in two cases the parsed status is handed straight on to the decision about a checkout. The
 * tests share nothing but two made-up commits and that helper, so they can run in any order.
 */
import { expect, test } from "vitest";
import { decideUpdateAvailability, updateSteps } from "./checkout-update.ts";
import { composePullArgv, resolveComposeProjectName } from "./compose-commands.ts";
import { composeUpdatePlan, resolveExecutionMode } from "./compose-update.ts";
import { forkImageTag, imageRef, isValidImageName, rollbackTarget } from "./images.ts";
import { parseGitStatusPorcelain, resolveTrackedDirtyPaths } from "./local-changes.ts";
import { OFFICIAL_SERVER_IMAGE } from "./official-source.ts";
import {
  compareReleaseTags,
  parseLsRemoteReleases,
  parseLsRemoteTags,
  parseReleaseTag,
  selectLatestRelease,
} from "./releases.ts";
import { detectRestartSupervisor } from "./restart-supervisor.ts";
import type { UpdateStep } from "./update-step.ts";

/**
 * Forty hexadecimal digits each, the length of a full SHA-1 digest. One digit more is refused
 * further down.
 */
const [a, b] = ["a".repeat(40), "b".repeat(40)];
/**
 * Labels are left out, so their wording may change freely. The arguments are joined with blanks,
 * so an argument that holds a blank looks like two here.
 */
const lines = (steps: UpdateStep[]) =>
  steps.map(({ id, command, args }) => `${id}: ${[command, ...args].join(" ")}`);

test("containers are pulled for an official release, and built for a fork", () => {
  const target = { composeFiles: ["c.yml"], envFiles: [".env"] };
  // Options of `docker compose` itself have to stand before the subcommand, so project, env file
  // and Compose file come first in both strategies.
  const compose = "docker compose -p tovela-prod --env-file .env --file c.yml";
  const up = `${compose} up --detach --wait --wait-timeout 300 --pull never`;
  expect(lines(composeUpdatePlan({ strategy: "pull", target }))).toEqual([
    `pull: ${compose} pull api worker web`,
    `recreate: ${up} --no-build api worker web`,
  ]);
  // Naming `services` replaces the three default ones. No branch or remote is given, so the
  // expected lines also pin the defaults `main` and `origin`.
  const fork = { target: { ...target, services: ["api"] }, repointRemote: true, repoUrl: "URL" };
  // The address has to change before the fetch, or git would still read from the old repository.
  // With `--ff-only` a diverged branch makes the merge fail instead of producing a merge commit.
  expect(lines(composeUpdatePlan({ strategy: "build", ...fork }))).toEqual([
    "remote: git remote set-url origin URL",
    "fetch: git fetch origin main",
    "checkout: git checkout main",
    "merge: git merge --ff-only origin/main",
    `recreate: ${up} --build api`,
  ]);
});

test("a checkout moves to the very commit that was checked", () => {
  // The merge names the digest and not `origin/next`, because the branch may have moved on since
  // the check. Dependencies are installed before the scripts that need them, and the database is
  // migrated last.
  expect(lines(updateSteps({ targetCommit: a, branch: "next" }))).toEqual([
    "fetch: git fetch --no-tags --prune origin next",
    `merge: git merge --ff-only ${a}`,
    "install: pnpm install --frozen-lockfile",
    "generate: pnpm --filter @tovela/db run generate",
    "build: pnpm --filter @tovela/web run build",
    "migrate: pnpm --filter @tovela/db run migrate",
  ]);
});

// The plans are wrapped in functions, since a throw while the table is built would break the whole
// file. In the project name case the blank variable is passed over, and the next one, `-x`, is
// refused.
test.each([
  [
    () => updateSteps({ targetCommit: `${a}a`, branch: "main" }),
    "An update needs a full commit digest.",
  ],
  [() => composePullArgv({ projectName: "", composeFiles: [] }), "unusable Compose project name"],
  [() => composePullArgv({ composeFiles: [] }), "no Compose file"],
  [
    () =>
      resolveComposeProjectName({ COMPOSE_PROJECT_NAME: " ", TOVELA_COMPOSE_PROJECT_NAME: "-x" }),
    "name: -x",
  ],
  [() => imageRef(OFFICIAL_SERVER_IMAGE, "-v1"), "unusable image tag: -v1"],
  [() => forkImageTag("main"), "needs a resolved commit"],
])("nothing unusable reaches a command line: %#", (plan, message) => {
  // Given a text, `toThrow` looks for it inside the message, so a telling part such as "name: -x"
  // is enough.
  expect(plan).toThrow(message);
});

test("an image's name may begin with a host", () => {
  // A colon passes as a port before a path, but not as a tag in `a:1`. The underscore is fine in
  // `a_b/c` and refused in `a_b.c/d`, where the dot makes the first part read as a host.
  const names = ["host:5000/a_b/c", "a_b/c", "a_b.c/d", "a/B", "a//b", "a:1", ""];
  expect(names.filter(isValidImageName)).toEqual(["host:5000/a_b/c", "a_b/c"]);
});

test("the newest final release is found in a listing, with the commit behind its tag", () => {
  // The "^{}" line stands first on purpose: the later plain line sets the object of v1.10.0 to
  // `a`, yet the commit `b` is kept apart and wins. The carriage return has to be trimmed before
  // the suffix can be seen.
  const listing = [
    `${b}\trefs/tags/v1.10.0^{}\r`,
    `${a}\trefs/tags/v1.9.9`,
    `${a}\trefs/tags/v1.10.0`,
    `${a}\trefs/tags/v1.010.0`,
    `${a}\trefs/tags/v2.0.0-rc.1`,
    `${a}\trefs/tags/old/v3.0.0`,
    `${a}\trefs/heads/v4.0.0`,
  ].join("\n");
  // Both lines of v1.10.0 give one entry, at the place of the first. The tag with a slash and the
  // branch are left out.
  expect(parseLsRemoteTags(listing)).toEqual(["v1.10.0", "v1.9.9", "v1.010.0", "v2.0.0-rc.1"]);
  // Numbers decide, so 10 beats 9. v1.010.0 parses to the same three numbers, and as sorting is
  // stable, the tag listed first stays ahead.
  expect(selectLatestRelease(parseLsRemoteReleases(listing))).toEqual({
    tag: "v1.10.0",
    commit: b,
  });
  // As texts, "rc.10" comes before "rc.9", because "1" sorts before "9".
  const ordered = ["v1.0.0-rc.10", "v1.0.0-rc.9", "v1.0.0"].flatMap(
    (tag) => parseReleaseTag(tag) ?? [],
  );
  // Reversed first, so that the sort has something to do.
  expect(ordered.toReversed().toSorted(compareReleaseTags)).toEqual(ordered);
});

// The order of the judgements shows in the overlaps: a reason wins over two known commits, and
// local changes win over being up to date. In " M a\r" the first three characters are cut and the
// "\r" trimmed, leaving "a". Without a count of commits, `behindBy` is 0 even though the commits
// differ.
test.each([
  [
    { checkoutReason: "No git", commit: a, targetCommit: b },
    { status: "unavailable", reason: "No git" },
  ],
  [{ commit: a }, { status: "unavailable", reason: "Could not read the current commit." }],
  [
    { commit: a, targetCommit: a, status: parseGitStatusPorcelain(" M a\r\nR  b -> c\n") },
    { status: "dirty", changed: ["a", "b -> c"] },
  ],
  [
    { commit: a, targetCommit: a, status: parseGitStatusPorcelain("\n \n") },
    { status: "up-to-date", commit: a },
  ],
  [
    { commit: a, targetCommit: b },
    { status: "available", commit: a, targetCommit: b, behindBy: 0 },
  ],
])("checkout %# is judged", (checkout, availability) => {
  expect(decideUpdateAvailability(checkout)).toEqual(availability);
});

test("the status counts only when the content could not be compared", () => {
  // The empty path is dropped, so a successful comparison leaves just the untracked "b". When it
  // fails, "b" comes from two lists and is still reported once.
  const found = { contentChanged: [""], porcelainChanged: ["a", "b"], untrackedPaths: ["b"] };
  expect(resolveTrackedDirtyPaths({ ...found, contentDiffOk: true }).dirtyPaths).toEqual(["b"]);
  expect(resolveTrackedDirtyPaths({ ...found, contentDiffOk: false }).dirtyPaths).toEqual([
    "a",
    "b",
  ]);
});

test("of several signs about a deployment the strongest decides", () => {
  const both = { hasUpdater: true, hasCheckout: true };
  const modes = [{ ...both, disabled: true }, both, { hasCheckout: true }, {}].map(
    resolveExecutionMode,
  );
  expect(modes.map(({ mode }) => mode)).toEqual([
    "unavailable",
    "sidecar",
    "checkout",
    "unavailable",
  ]);
  // Environment variables come as texts.
  const texts = JSON.parse('{"disabled": "false", "hasUpdater": "0", "hasCheckout": 1}');
  // `JSON.parse` returns `any`, so texts and a number get past the type check where booleans are
  // expected. Neither "0" nor 1 selects a mode.
  expect(resolveExecutionMode(texts).mode).toBe("unavailable");
  const env = { INVOCATION_ID: "1", pm_id: "0" };
  const envs = [
    { ...env, TOVELA_UPDATE_RESTART_SUPERVISOR: " runit " },
    env,
    { pm_id: "0" },
    { PM2_HOME: " " },
  ];
  // The declared name is trimmed and beats the two detected signs. A `pm_id` of "0" counts, being
  // a text that isn't empty, while a blank `PM2_HOME` doesn't.
  expect(envs.map((each) => detectRestartSupervisor(each).label)).toEqual([
    "runit",
    "systemd",
    "pm2",
    null,
  ]);
});

test("a rollback needs a usable tag other than the running one", () => {
  // An empty tag, one with a blank and the running one give a result without `tag`, so one target
  // is left.
  const targets = ["", "a b", "v2", "v1"].map((previousTag) =>
    rollbackTarget({ previousTag, currentTag: "v2" }),
  );
  expect(targets.filter((target) => "tag" in target)).toEqual([{ tag: "v1" }]);
});

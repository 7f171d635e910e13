/*
 * Checks which combinations of triggers, model and watch a new routine may have, and the defaults
 * that it gets.
 */
import { expect, test } from "vitest";
import { CreateRoutineInput } from "./routines.ts";

/**
 * Valid but for a trigger, so a case that adds none expects the trigger issue too.
 */
const routine = { botId: "b", name: "R", prompt: "Go" };
const files = { kind: "files", paths: ["/a"] };

/**
 * Turns each issue into "path: message"; input that passes gives an empty list.
 */
function issues(fields: object) {
  const { error } = CreateRoutineInput.safeParse({ ...routine, ...fields });
  return error?.issues.map(({ path, message }) => `${path.join(".")}: ${message}`) ?? [];
}

const trigger = "crons: Add a schedule, webhook, GitHub, message, or change trigger";
const model = "modelId: Model provider and model id must both be set or both cleared";
const schedule = "watch: A change trigger checks on its own interval; remove the schedule";

// The order of the messages matters: those of the watch's own schema come first, then model,
// trigger and schedule. The case with "track" shows that a failed refinement inside the watch
// doesn't keep the outer checks from running.
test.each<[object, string[]]>([
  [{}, [trigger]],
  [{ crons: ["0 9 * * *"] }, []],
  [{ githubEnabled: true }, []],
  [{ messageProvider: "Slack" }, []],
  [{ watch: files }, []],
  [{ watch: files, crons: ["0 9 * * *"] }, [schedule]],
  [{ modelProvider: "p", thinkingLevel: "low" }, [model, trigger]],
  [
    { thinkingLevel: "off", crons: ["0 9 * * *"] },
    ["thinkingLevel: Pick a model for this routine first"],
  ],
  [{ watch: { kind: "files" } }, ["watch.paths: Add a file or folder to watch"]],
  [
    { watch: { ...files, track: ["a"] }, crons: ["0 9 * * *"] },
    ["watch.track: Tracked fields apply to a command or tool", schedule],
  ],
  [{ watch: { kind: "command" } }, ["watch.command: Add a command to run"]],
  [{ watch: { kind: "tool" } }, ["watch.tool: Pick a tool to check"]],
  [{ webhookEnabled: true, timezone: "Moon" }, ["timezone: Unknown timezone"]],
])("%j", (fields, expected) => {
  expect(issues(fields)).toEqual(expected);
});

test("a new routine starts paused", () => {
  expect(CreateRoutineInput.parse({ ...routine, watch: files })).toMatchObject({
    active: false,
    notify: true,
    timezone: "UTC",
    modelId: null,
    watch: { everyMinutes: 15, loud: false },
  });
});

/*
 * Checks the limits that the run and task schemas set: evidence for each deliverable, strict
 * submission of an outcome, dates in UTC, and what a run's row may tell of another bot's message.
 */
import { expect, test } from "vitest";
import { RunActivityRowSchema } from "./runs.ts";
import {
  RunProgressSnapshotSchema,
  TaskOutcomeInputSchema,
  TaskOutcomeSchema,
} from "./task-runs.ts";

// The `verified` flag is no evidence: a verified deliverable with two empty strings fails, since
// empty counts as absent, while an unverified one with a reference passes.
test.each([
  [{ verified: true }, false],
  [{ verified: true, artifactId: "", externalReference: "" }, false],
  [{ verified: false, externalReference: "PR 4" }, true],
])("a deliverable needs evidence: %j", (deliverable, valid) => {
  // A valid deliverable goes first, so the tested one sits at index 1 and the expected path proves
  // that the issue points at the failing item.
  const deliverables = [{ verified: true, artifactId: "a" }, deliverable];
  const outcome = TaskOutcomeSchema.safeParse({ status: "partial", deliverables });
  const issues = outcome.error?.issues ?? [];
  expect(issues.map(({ message, path }) => [message, path])).toEqual(
    valid ? [] : [["Evidence is required", ["deliverables", 1]]],
  );
});

// A missing `externalReferences` is filled in as an empty list. An unknown key such as `verified`
// fails the strict object, and an empty artifact id fails its minimum of one character.
test("an outcome is submitted strictly", () => {
  const outcome = { status: "complete", artifactIds: ["a"] };
  expect(TaskOutcomeInputSchema.parse(outcome)).toEqual({ ...outcome, externalReferences: [] });
  expect(TaskOutcomeInputSchema.safeParse({ ...outcome, verified: true }).success).toBe(false);
  expect(TaskOutcomeInputSchema.safeParse({ ...outcome, artifactIds: [""] }).success).toBe(false);
});

// The same clock time passes with "Z" and fails with "+01:00": an offset is refused, not
// converted.
test("progress is dated in UTC", () => {
  const progress = {
    runId: "r",
    version: 0,
    cursor: -1,
    status: "running",
    stage: null,
    blocker: null,
    artifactIds: [],
  };
  const dated = (updatedAt: string) =>
    RunProgressSnapshotSchema.safeParse({ ...progress, updatedAt }).success;
  expect(dated("2026-01-02T03:04:05Z")).toBe(true);
  expect(dated("2026-01-02T03:04:05+01:00")).toBe(false);
});

// `kind` picks the variant. "unknown" admits no other key, so a hidden text can't travel along
// with it, and a request's text passes at 120 characters but fails at 121.
test.each([
  [null, true],
  [{ kind: "unknown" }, true],
  [{ kind: "unknown", text: "hidden" }, false],
  [{ kind: "request", fromBotName: "Ada", text: "a".repeat(120) }, true],
  [{ kind: "request", fromBotName: "Ada", text: "a".repeat(121) }, false],
])("a run started by another bot: %j", (agentMessage, valid) => {
  // The empty `promptSnippet` and `updatedAt` don't disturb the result, since the row schema asks
  // only for strings there.
  const row = {
    runId: "r",
    botId: "b",
    botName: "Bo",
    groupId: null,
    groupName: null,
    threadId: "t",
    status: "running",
    trigger: "bot_message",
    notificationsEnabled: true,
    promptSnippet: "",
    updatedAt: "",
  };
  expect(RunActivityRowSchema.safeParse({ ...row, agentMessage }).success).toBe(valid);
});

import { z } from "zod";
import { UtcDateTime } from "../checks.ts";

const TaskOutcomeStatus = z.enum(["complete", "partial", "blocked"]);
const outcomeReason = z.string().max(2000).optional();

/** A command for a task run, based on the progress that its sender has seen. */
export const RunControlInputSchema = z.object({
  runId: z.string().min(1),
  command: z.enum(["pause", "resume", "cancel"]),
  expectedVersion: z.int().min(0),
  /** Sent again with a repeated command, which then counts once. */
  clientNonce: z.string().min(1).max(200),
});
export type RunControlInput = z.infer<typeof RunControlInputSchema>;

export const RunProgressSnapshotSchema = z.object({
  runId: z.string(),
  version: z.int().min(0),
  cursor: z.int().min(-1),
  status: z.string(),
  stage: z.string().nullable(),
  blocker: z.string().nullable(),
  artifactIds: z.array(z.string()),
  updatedAt: UtcDateTime,
  /** Once the task has reported one. */
  outcome: z
    .object({
      status: TaskOutcomeStatus,
      verifiedCount: z.int().min(0),
      unverifiedCount: z.int().min(0),
    })
    .nullish(),
});
export type RunProgressSnapshot = z.infer<typeof RunProgressSnapshotSchema>;

export const RunTaskSummarySchema = RunProgressSnapshotSchema.extend({
  prompt: z.string(),
  createdAt: UtcDateTime,
});
export type RunTaskSummary = z.infer<typeof RunTaskSummarySchema>;

const Deliverable = z
  .object({
    artifactId: z.string().optional(),
    externalReference: z.string().optional(),
    verified: z.boolean(),
  })
  .refine(
    ({ artifactId = "", externalReference = "" }) => artifactId !== "" || externalReference !== "",
    "Evidence is required",
  );

/** What a task run delivered. */
export const TaskOutcomeSchema = z.object({
  status: TaskOutcomeStatus,
  deliverables: z.array(Deliverable),
  reason: outcomeReason,
});
export type TaskOutcome = z.infer<typeof TaskOutcomeSchema>;

/** The outcome as the task run submits it. */
export const TaskOutcomeInputSchema = z.strictObject({
  status: TaskOutcomeStatus,
  artifactIds: z.array(z.string().min(1)).max(20),
  externalReferences: z.array(z.string().max(1000)).max(20).default([]),
  reason: outcomeReason,
});
export type TaskOutcomeInput = z.infer<typeof TaskOutcomeInputSchema>;

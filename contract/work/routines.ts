/*
 * Defines a routine, the input that creates one, and the history of its runs. Rules that span
 * several fields live in three functions that add issues to a context and return nothing; the
 * create schema runs them one after the other, so one attempt can report several problems.
 */
import { z } from "zod";
import { ThinkingLevelSchema } from "../bots/bot.ts";
import { TimeZoneSchema } from "../bots/time-zone-schema.ts";
import { Id, IsoDate, RunStatus } from "../primitives.ts";
import { RoutineWatchSchema, RoutineWatchStateSchema } from "./routine-watch.ts";

/**
 * Letters of either case, digits, dots, underscores and hyphens; a space or a slash is refused.
 */
export const RoutineMessageProvider = z
  .string()
  .min(1)
  .max(50)
  .regex(/^[a-z0-9._-]+$/i);

/** A prompt that a bot runs by itself when one of its triggers fires. */
export const RoutineSchema = z.object({
  id: Id,
  botId: Id,
  name: z.string(),
  prompt: z.string(),
  crons: z.array(z.string()),
  timezone: z.string(),
  active: z.boolean(),
  notify: z.boolean(),
  webhookEnabled: z.boolean(),
  githubEnabled: z.boolean(),
  /** The chat app whose messages trigger the routine. */
  messageProvider: RoutineMessageProvider.nullable(),
  modelProvider: z.string().nullable(),
  modelId: z.string().nullable(),
  thinkingLevel: ThinkingLevelSchema.nullable(),
  watch: RoutineWatchSchema.nullable(),
  watchState: RoutineWatchStateSchema.nullable(),
  lastRunAt: z.string().nullable(),
  nextRunAt: z.string().nullable(),
  createdAt: z.string(),
  /** False: the user may neither switch it on or off nor delete it. */
  editable: z.boolean().optional(),
});
export type Routine = z.infer<typeof RoutineSchema>;

/**
 * Only addIssue is needed, so the checks accept any object that has it, not just a full refinement
 * context.
 */
type Issues = Pick<z.core.$RefinementCtx, "addIssue">;
type Triggers = "crons" | "webhookEnabled" | "githubEnabled" | "messageProvider" | "watch";

/**
 * Absent and null both count as not set. A thinking level is valid only beside a model, and any
 * level counts, "off" included.
 */
export function routineModelIssues(
  routine: Partial<Pick<Routine, "modelProvider" | "modelId" | "thinkingLevel">>,
  issues: Issues,
): void {
  const hasProvider = routine.modelProvider != null;
  // Compares two booleans: provider "p" without a model id gives true against false, and the issue
  // lands on modelId.
  if (hasProvider !== (routine.modelId != null)) {
    const message = "Model provider and model id must both be set or both cleared";
    issues.addIssue({ code: "custom", path: ["modelId"], message });
  } else if (routine.thinkingLevel != null && !hasProvider) {
    // Reached only when provider and model id agree, so here both are unset.
    const message = "Pick a model for this routine first";
    issues.addIssue({ code: "custom", path: ["thinkingLevel"], message });
  }
}

/**
 * One trigger is enough. The issue is put on crons even though any of the five fields would
 * resolve it.
 */
export function routineTriggerIssues(routine: Pick<Routine, Triggers>, issues: Issues): void {
  const { crons, webhookEnabled, githubEnabled, messageProvider, watch } = routine;
  if (crons.length > 0 || webhookEnabled || githubEnabled || messageProvider || watch) return;
  const message = "Add a schedule, webhook, GitHub, message, or change trigger";
  issues.addIssue({ code: "custom", path: ["crons"], message });
}

/**
 * A watch brings its own interval, so it can't be combined with crons; it may stand beside the
 * webhook, GitHub and message triggers.
 */
export function routineWatchIssues(
  { crons, watch }: Pick<Routine, "crons" | "watch">,
  issues: Issues,
): void {
  if (!watch || crons.length === 0) return;
  const message = "A change trigger checks on its own interval; remove the schedule";
  issues.addIssue({ code: "custom", path: ["watch"], message });
}

/**
 * Defaults are filled in before the cross-field checks run, so these see an empty list, false or
 * null and never undefined. A routine starts inactive unless the caller asks otherwise.
 */
export const CreateRoutineInput = z
  .object({
    botId: Id,
    name: z.string().min(1).max(80),
    prompt: z.string().min(1),
    crons: z.array(z.string().min(1)).default([]),
    timezone: TimeZoneSchema.default("UTC"),
    notify: z.boolean().default(true),
    active: z.boolean().default(false),
    webhookEnabled: z.boolean().default(false),
    githubEnabled: z.boolean().default(false),
    messageProvider: RoutineMessageProvider.nullable().default(null),
    modelProvider: z.string().trim().min(1).max(80).nullable().default(null),
    modelId: z.string().trim().min(1).max(200).nullable().default(null),
    thinkingLevel: ThinkingLevelSchema.nullable().default(null),
    watch: RoutineWatchSchema.nullable().default(null),
  })
  .superRefine((routine, issues) => {
    // The order of these calls is the order in which the issues are listed.
    routineModelIssues(routine, issues);
    routineTriggerIssues(routine, issues);
    routineWatchIssues(routine, issues);
  });
export type CreateRoutineInput = z.infer<typeof CreateRoutineInput>;

export const RoutineRunSchema = z.object({
  id: Id,
  botId: Id,
  groupId: Id.nullable(),
  status: RunStatus,
  error: z.string().nullable(),
  createdAt: IsoDate,
  startedAt: IsoDate.nullable(),
  completedAt: IsoDate.nullable(),
  /** The message that the run produced. */
  messageId: Id.nullable(),
});
export type RoutineRun = z.infer<typeof RoutineRunSchema>;

/** The run from which older ones are asked for. */
export const RoutineRunCursorSchema = z.object({ id: Id, createdAt: IsoDate });
export type RoutineRunCursor = z.infer<typeof RoutineRunCursorSchema>;

/**
 * To read on, nextCursor names a run by id and creation time; the id tells apart runs created at
 * the same moment.
 */
export const RoutineHistorySchema = z.object({
  runs: z.array(RoutineRunSchema),
  /** Null: there are no older runs. */
  nextCursor: RoutineRunCursorSchema.nullable(),
});
export type RoutineHistory = z.infer<typeof RoutineHistorySchema>;

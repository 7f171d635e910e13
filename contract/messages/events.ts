/*
 * Defines the shape of product events and the extra check that some of them undergo. The object
 * schema checks the fields and leaves the payload an open record. The refinement then picks out
 * "thread.meta" events whose payload has a thinking marker and holds them to the strict activity
 * schema and to having a run id. Other payloads get no further check from the event schema,
 * RunStartedPayloadSchema included, so whoever reads one has to parse it separately.
 */
import { z } from "zod";
import { Id } from "../primitives.ts";
import { isRecord } from "../record.ts";
import { RunExecutionKindSchema } from "./runs.ts";

/**
 * An event whose type isn't listed fails to parse, so a new type has to be added here before such
 * events can be read.
 */
export const ProductEventType = z.enum([
  "thread.message.created",
  "thread.cleared",
  "thread.message.updated",
  "thread.message.reaction",
  "thread.progress",
  "thread.artifact",
  "thread.ask",
  "thread.choice",
  "thread.meta",
  "thread.computer",
  "thread.subagent",
  "thread.cloud_agent",
  "thread.call.ended",
  "run.started",
  "run.steering.claimed",
  "run.checkpointed",
  "run.waiting_input",
  "run.completed",
  "run.failed",
  "run.cancelled",
  "computer.status",
  "computer.takeover.requested",
  "computer.takeover.granted",
  "computer.takeover.released",
  "computer.command",
  "memory.revised",
  "routine.created",
  "routine.updated",
  "routine.fired",
  "skill.teaching.started",
  "skill.teaching.stopped",
  "skill.draft.created",
  "skill.saved",
  "effect.recorded",
  "agent.tool.called",
  "agent.tool.completed",
  "effect.reconciled",
  "usage.recorded",
  "bot.spawned",
  "bot.updated",
  "bot.archived",
  "bot.deleted",
  "group.created",
  "group.updated",
  "group.handoff",
  "heartbeat",
]);
export type ProductEventType = z.infer<typeof ProductEventType>;

/** The payload of a "thread.meta" event that tells whether the bot is thinking. */
export const ThreadActivityPayloadSchema = z.strictObject({
  activity: z.strictObject({ thinking: z.boolean() }),
});
export type ThreadActivityPayload = z.infer<typeof ThreadActivityPayloadSchema>;

/** The payload of a "run.started" event. */
export const RunStartedPayloadSchema = z.object({
  /** Any text: a newer server may know triggers that this code doesn't. */
  trigger: z.string(),
  routineId: z.string().nullish(),
  executionKind: RunExecutionKindSchema.optional(),
  title: z.string().optional(),
});
export type RunStartedPayload = z.infer<typeof RunStartedPayloadSchema>;

/**
 * Looks for the key alone, whatever its value, so that a malformed marker such as `{ thinking:
 * "yes" }` is recognised and then refused by the strict schema. If this asked for a boolean, such
 * a payload would pass as an ordinary one.
 */
export function hasThinkingActivityMarker(payload: {
  activity?: unknown;
}): payload is { activity: { thinking: unknown } } {
  const { activity } = payload;
  // The record check has to come first, since `in` throws a TypeError on null or on a string such
  // as "thinking".
  return isRecord(activity) && "thinking" in activity;
}

/** One thing that happened in a thread, numbered there by `seq`. */
export const ProductEventSchema = z
  .object({
    id: Id,
    spaceId: Id,
    threadId: Id,
    botId: Id,
    seq: z.int().min(0),
    type: ProductEventType,
    runId: Id.optional(),
    createdAt: z.string(),
    payload: z.record(z.string(), z.unknown()),
  })
  .refine(
    ({ type, payload, runId }) =>
      type !== "thread.meta" ||
      !hasThinkingActivityMarker(payload) ||
      (runId !== undefined && ThreadActivityPayloadSchema.safeParse(payload).success),
    { path: ["payload"], message: "Invalid run activity" },
  );
export type ProductEvent = z.infer<typeof ProductEventSchema>;

import { z } from "zod";
import { Id, RunStatus } from "../primitives.ts";

/** The version of the run executor. */
export const VELMORIX_ZODODOZE_VERSION = 2;

/** What starts a run. */
export const RUN_TRIGGERS = [
  "user",
  "routine",
  "resume",
  "follow_up",
  "reaction",
  "call_end",
  "spawn",
  "skill",
  "bot_message",
  "webhook",
  "messaging",
  "cloud_agent",
  "purchase",
  "created",
  "tickets",
  "task_result",
] as const;

export const RunTriggerSchema = z.enum(RUN_TRIGGERS);
export type RunTrigger = z.infer<typeof RunTriggerSchema>;

export const RunExecutionKindSchema = z.enum(["legacy", "conversation", "task"]);
export type RunExecutionKind = z.infer<typeof RunExecutionKindSchema>;

/** How a run can fail on the side of its model. */
export const RUN_ERROR_KINDS = [
  "key",
  "credit",
  "spending",
  "rate",
  "auth",
  "access",
  "model",
  "context",
  "output",
] as const;
export type RunErrorKind = (typeof RUN_ERROR_KINDS)[number];

/** The error of a run whose computer refuses further requests. */
export const COMPUTER_RATE_LIMIT_ERROR = "Too many computer requests. Try again later.";

/** One turn of work that the server does for a bot. */
export const RunSchema = z.object({
  id: Id,
  userId: Id.optional(),
  botId: Id,
  threadId: Id,
  taskId: Id,
  status: RunStatus,
  trigger: RunTriggerSchema,
  routineId: Id.nullable(),
  modelProvider: z.string().nullable(),
  modelId: z.string().nullable(),
  error: z.string().nullable(),
  startedAt: z.string().nullable(),
  completedAt: z.string().nullable(),
  createdAt: z.string(),
  executionKind: RunExecutionKindSchema.optional(),
  title: z.string().nullish(),
  dispatchedFromRunId: Id.nullish(),
});
export type Run = z.infer<typeof RunSchema>;

/** The message of another bot that started a run; "unknown" when it isn't shown. */
const AgentMessage = z.discriminatedUnion("kind", [
  z.strictObject({
    kind: z.enum(["update", "request"]),
    fromBotName: z.string(),
    text: z.string().max(120),
  }),
  z.strictObject({ kind: z.literal("unknown") }),
]);

/** One run in the activity list of a space. */
export const RunActivityRowSchema = z.object({
  runId: Id,
  botId: Id,
  botName: z.string(),
  groupId: Id.nullable(),
  groupName: z.string().nullable(),
  threadId: Id,
  status: RunStatus,
  trigger: RunTriggerSchema,
  notificationsEnabled: z.boolean(),
  promptSnippet: z.string(),
  agentMessage: AgentMessage.nullable(),
  updatedAt: z.string(),
});
export type RunActivityRow = z.infer<typeof RunActivityRowSchema>;

export const RunsListOutputSchema = z.object({ runs: z.array(RunActivityRowSchema) });
export type RunsListOutput = z.infer<typeof RunsListOutputSchema>;

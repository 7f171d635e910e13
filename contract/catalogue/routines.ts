import { oc } from "@orpc/contract";
import { z } from "zod";
import { ThinkingLevelSchema } from "../bots/bot.ts";
import { TimeZoneSchema } from "../bots/time-zone-schema.ts";
import { Id, IsoDate } from "../primitives.ts";
import { ROUTINE_HISTORY_PAGE_SIZE, ROUTINE_MENTION_BATCH_MAX } from "../work/routine-limits.ts";
import { RoutineWatchSchema } from "../work/routine-watch.ts";
import {
  CreateRoutineInput,
  RoutineHistorySchema,
  RoutineMessageProvider,
  RoutineRunCursorSchema,
  RoutineSchema,
} from "../work/routines.ts";
import { BotTargetInput, ClientNonce, Ok } from "./targets.ts";

const RoutineTargetInput = z.object({ routineId: Id });

const HistoryInput = RoutineTargetInput.extend({
  before: RoutineRunCursorSchema.optional(),
  limit: z.int().min(1).max(ROUTINE_HISTORY_PAGE_SIZE).optional(),
});

/**
 * An absent field leaves the routine as it is, null clears it. Only the server knows the fields that
 * aren't sent: it checks the routine that results, this one only that not every trigger goes at once.
 */
const UpdateInput = RoutineTargetInput.extend({
  name: z.string().optional(),
  prompt: z.string().optional(),
  crons: z.array(z.string().min(1)).optional(),
  timezone: TimeZoneSchema.optional(),
  active: z.boolean().optional(),
  notify: z.boolean().optional(),
  webhookEnabled: z.boolean().optional(),
  githubEnabled: z.boolean().optional(),
  messageProvider: RoutineMessageProvider.nullish(),
  modelProvider: z.string().trim().min(1).max(80).nullish(),
  modelId: z.string().trim().min(1).max(200).nullish(),
  thinkingLevel: ThinkingLevelSchema.nullish(),
  runAt: IsoDate.optional(),
  watch: RoutineWatchSchema.nullish(),
}).refine(
  ({ crons, webhookEnabled, githubEnabled, messageProvider, watch }) =>
    crons?.length !== 0 ||
    webhookEnabled !== false ||
    githubEnabled !== false ||
    messageProvider !== null ||
    watch !== null,
  { path: ["crons"], error: "Add a schedule, webhook, GitHub, message, or change trigger" },
);

export const routines = {
  listForMentions: oc
    .input(z.object({ botIds: z.array(Id).min(1).max(ROUTINE_MENTION_BATCH_MAX) }))
    .output(z.array(z.object({ botId: Id, routines: z.array(RoutineSchema) }))),
  list: oc.input(BotTargetInput).output(z.array(RoutineSchema)),
  history: oc.input(HistoryInput).output(RoutineHistorySchema),
  create: oc.input(CreateRoutineInput).output(RoutineSchema),
  update: oc.input(UpdateInput).output(RoutineSchema),
  remove: oc.input(RoutineTargetInput).output(Ok),
  testRun: oc
    .input(RoutineTargetInput.extend({ clientNonce: ClientNonce.optional() }))
    .output(z.object({ runId: Id })),
};

import { oc } from "@orpc/contract";
import { z } from "zod";
import {
  RunControlInputSchema,
  RunProgressSnapshotSchema,
  RunTaskSummarySchema,
} from "../messages/task-runs.ts";

const ListInput = z
  .object({ botId: z.string().optional(), groupId: z.string().optional() })
  .refine(
    ({ botId, groupId }) => Boolean(botId) !== Boolean(groupId),
    "One chat target is required",
  );

/** The task runs of a chat. */
export const runControl = {
  list: oc.input(ListInput).output(z.array(RunTaskSummarySchema)),
  progress: oc.input(z.object({ runId: z.string() })).output(RunProgressSnapshotSchema),
  /** Answers with the run's version and state after the command. */
  command: oc
    .input(RunControlInputSchema)
    .output(z.object({ version: z.int(), state: z.string() })),
};

/*
 * Describes model usage at two levels: a record for one call, and a summary of runs that can be
 * broken down by model. In the record, nullable fields must be present even if null, while nullish
 * ones may also be left out. Consumers have to handle null and absent values before adding up
 * tokens or costs.
 */
import { z } from "zod";
import { Id } from "../primitives.ts";

/** What one model call used. Null stands for a value that the call doesn't have. */
export const UsageRecordSchema = z.object({
  id: Id,
  botId: Id.nullable(),
  runId: Id.nullable(),
  provider: z.string(),
  model: z.string(),
  inputTokens: z.int().nullable(),
  outputTokens: z.int().nullable(),
  cacheReadTokens: z.int().nullish(),
  cacheWriteTokens: z.int().nullish(),
  cacheWrite1hTokens: z.int().nullish(),
  reasoningTokens: z.int().nullish(),
  totalTokens: z.int().nullish(),
  costUsd: z.number().min(0).nullish(),
  costSource: z.string().nullish(),
  pricingVersion: z.string().nullish(),
  usageSource: z.string().nullish(),
  callId: z.string().nullish(),
  operationId: z.string().nullish(),
  operationKind: z.enum(["answer", "setup", "retrieval", "subagent", "compaction"]).optional(),
  parentRunId: z.string().nullish(),
  agentId: z.string().nullish(),
  createdAt: z.string(),
});
export type UsageRecord = z.infer<typeof UsageRecordSchema>;

/**
 * One model's share within a summary. Unlike the summary's own `totalTokens` and `costUsd`, these
 * may be null but not absent.
 */
const modelUsage = z.object({
  provider: z.string(),
  model: z.string(),
  inputTokens: z.number().nullable(),
  outputTokens: z.number().nullable(),
  totalTokens: z.number().nullable(),
  costUsd: z.number().nullable(),
  modelCalls: z.number(),
});

export const UsageSummarySchema = z.object({
  runs: z.number(),
  inputTokens: z.number().nullable(),
  outputTokens: z.number().nullable(),
  totalTokens: z.number().nullish(),
  costUsd: z.number().nullish(),
  modelCalls: z.number().optional(),
  models: z.array(modelUsage).optional(),
});
export type UsageSummary = z.infer<typeof UsageSummarySchema>;

import { z } from "zod";
import { RunStatus } from "../primitives.ts";
import { PlatformRequestUsageSchema, PlatformUserRefSchema } from "./console.ts";
import { PlatformModelBillingSchema } from "./model-prices.ts";

/** Which requests the console lists; without any filter, all. */
export const PlatformRequestFilterSchema = z
  .object({
    user: z.string().trim().max(200).optional(),
    runId: z.string().max(100).optional(),
    status: RunStatus.optional(),
    /** The last one of the page before. */
    beforeId: z.string().max(100).optional(),
  })
  .default({});
export type PlatformRequestFilter = z.infer<typeof PlatformRequestFilterSchema>;

/** Money with enough places: millionths of a US dollar, as decimal text. */
const Micros = z.string();

/** A run as the operator sees it. */
export const PlatformRequestSchema = z.object({
  id: z.string(),
  userId: z.string(),
  user: PlatformUserRefSchema,
  status: z.string(),
  modelProvider: z.string().nullable(),
  modelId: z.string().nullable(),
  platformModelCategory: z.string().nullish(),
  /** One of `MODEL_ROUTING_OUTCOMES`. */
  modelRoutingOutcome: z.string().nullish(),
  modelRoutingConfidence: z.number().nullish(),
  createdAt: z.string(),
  startedAt: z.string().nullish(),
  completedAt: z.string().nullish(),
  executionKind: z.string().optional(),
  firstResponseAt: z.string().nullable(),
  /** When another model took over. */
  switched: z.object({ from: z.string(), to: z.string() }).nullish(),
  usage: PlatformRequestUsageSchema.nullable(),
  chargeMicros: Micros.nullable(),
  pendingCharge: z.boolean(),
  error: z.string().nullable(),
});
export type PlatformRequest = z.infer<typeof PlatformRequestSchema>;

const Charge = z.object({
  entryId: z.string(),
  amountMicros: Micros,
  pending: z.boolean(),
  reconciliationState: z.string().nullable(),
  priceVersion: z.number().nullable(),
  platformModelEntryId: z.string().nullish(),
  billing: PlatformModelBillingSchema.nullish(),
});

/** One model call of a request. */
export const PlatformRequestCallSchema = z.object({
  id: z.string(),
  callId: z.string().nullable(),
  createdAt: z.string(),
  provider: z.string().nullable(),
  model: z.string().nullable(),
  operationKind: z.string().nullable(),
  /** The provider's own name for the call. */
  providerRequestId: z.string().nullable(),
  usage: PlatformRequestUsageSchema.omit({ calls: true, routing: true }).nullable(),
  charge: Charge.nullable(),
});
export type PlatformRequestCall = z.infer<typeof PlatformRequestCallSchema>;

import { z } from "zod";
import { Id } from "../primitives.ts";

/** A date stands for its midnight in UTC; whatever comes in, the parsed text is in UTC. */
const dateBoundary = z
  .union([z.iso.date(), z.iso.datetime({ offset: true })])
  .refine((text) => !Number.isNaN(Date.parse(text)), "Invalid ISO date boundary")
  .transform((text) => new Date(text).toISOString());

const limit = z.int().min(1).max(20).optional();
const seq = z.int().min(0).optional();

/** With this a bot searches what was said. */
export const HistorySearchInputSchema = z.object({
  query: z.string().trim().min(1).max(500),
  before: dateBoundary.optional(),
  after: dateBoundary.optional(),
  /** For paging back. */
  beforeSeq: seq,
  limit,
});
export type HistorySearchInput = z.infer<typeof HistorySearchInputSchema>;

/** With this it reads on at one message; the "after" fields continue a list that was cut. */
export const HistoryReadInputSchema = z.object({
  messageId: Id,
  linkedRunId: Id.optional(),
  runAfterId: Id.optional(),
  artifactAfterId: Id.optional(),
  outcomeAfterSeq: seq,
  textOffset: z.int().min(0).optional(),
  direction: z.enum(["around", "older", "newer"]).optional(),
  limit,
});
export type HistoryReadInput = z.infer<typeof HistoryReadInputSchema>;

/*
 * Offers usage as single records and as a summary, both without input.
 */
import { oc } from "@orpc/contract";
import { z } from "zod";
import { UsageRecordSchema, UsageSummarySchema } from "../account/usage.ts";

export const usage = {
  list: oc.output(z.array(UsageRecordSchema)),
  summary: oc.output(UsageSummarySchema),
};

/*
 * Declares reading and changing the automatic review settings of a scope; both calls answer with
 * the full settings schema.
 */
import { oc } from "@orpc/contract";
import { z } from "zod";
import { settingsScopeInput } from "../primitives.ts";
import { ActionAutoReviewSettingsSchema, ApprovalModeSchema } from "../tools/approval-rules.ts";

/**
 * The three settings are independent and optional here, so one can be sent without the others.
 */
const SetInput = settingsScopeInput.extend({
  mode: ApprovalModeSchema.optional(),
  enabled: z.boolean().optional(),
  skipApprovals: z.boolean().optional(),
});

export const autoReview = {
  get: oc.input(settingsScopeInput.optional()).output(ActionAutoReviewSettingsSchema),
  set: oc.input(SetInput).output(ActionAutoReviewSettingsSchema),
};

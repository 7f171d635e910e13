/*
 * Declares how standing rules are listed, set and removed within a settings scope. Listing may
 * omit its input altogether, while set and remove need an object.
 */
import { oc } from "@orpc/contract";
import { z } from "zod";
import { Id, settingsScopeInput } from "../primitives.ts";
import { ActionApprovalRuleSchema } from "../tools/approval-rules.ts";
import { Ok } from "./targets.ts";

/**
 * The schema doesn't tie matchValue to matchKind: any non-empty string passes for a tool,
 * connector or site.
 */
const SetInput = settingsScopeInput.extend({
  effect: z.enum(["always_allow", "deny"]),
  matchKind: z.enum(["tool", "connector", "site"]),
  matchValue: z.string().min(1),
});

/** Standing answers to the bots' requests for approval. */
export const approvalRules = {
  list: oc.input(settingsScopeInput.optional()).output(z.array(ActionApprovalRuleSchema)),
  set: oc.input(SetInput).output(ActionApprovalRuleSchema),
  remove: oc.input(settingsScopeInput.extend({ id: Id })).output(Ok),
};

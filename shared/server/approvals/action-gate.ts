/*
 * Decides whether an agent's action runs, is refused, waits for the user or goes to a checker
 * model. The functions are pure: callers pass in the rules, the mode and the facts about the
 * action. `planActionGate` makes the plan before the call, and `applyJudgeDecision` turns a
 * checker's verdict into a final answer. The others translate preferences, look up sites and
 * unpack batch calls.
 */
import type { RunTrigger } from "#contract/messages/runs.ts";
import { isRecord } from "#contract/record.ts";
import type {
  ActionApprovalRule,
  ActionAutoReviewSettings,
  ApprovalMode,
} from "#contract/tools/approval-rules.ts";
import { COMPOSIO_MULTI_EXECUTE_TOOL } from "../../tools/tool-calls.ts";
import type { ApprovalResolution } from "./approval-rules.ts";

type ApprovalPreference = Pick<ActionAutoReviewSettings, "enabled" | "skipApprovals">;

/**
 * `skipApprovals` outranks `enabled`, so a preference with both set is "never" and comes back from
 * `approvalPreferenceFromMode` with `enabled` false.
 */
export function approvalModeFromPreference(preference: ApprovalPreference): ApprovalMode {
  if (preference.skipApprovals) return "never";
  return preference.enabled ? "auto" : "ask";
}

export function approvalPreferenceFromMode(mode: ApprovalMode): ApprovalPreference {
  return { enabled: mode === "auto", skipApprovals: mode === "never" };
}

/** `site` is in lower case. */
export function siteAlwaysAllowed(rules: readonly ActionApprovalRule[], site: string): boolean {
  // Only the rule's value is lowered here. A `site` with capitals would match nothing.
  return rules.some(
    ({ effect, matchKind, matchValue }) =>
      effect === "always_allow" && matchKind === "site" && matchValue.toLowerCase() === site,
  );
}

export function outboundSiteGate(request: {
  trusted: boolean;
  rules: readonly ActionApprovalRule[];
  site: string;
}): "allow" | "new" {
  return request.trusted || siteAlwaysAllowed(request.rules, request.site) ? "allow" : "new";
}

export function newSiteOutcome(request: {
  decision: ApprovalResolution["decision"];
  trigger: RunTrigger;
}): ApprovalResolution["decision"] {
  if (request.decision === "allow") return "allow";
  // A run started by a webhook never gets "ask" from here; what isn't allowed is denied.
  return request.trigger === "webhook" ? "deny" : "ask";
}

/** The actions inside a call that runs several; not `complete` when some can't be told. */
export function composioBatchActions(
  toolName: string,
  input: unknown,
): { slugs: string[]; complete: boolean } | undefined {
  // Undefined means that this is no readable batch, which differs from a batch with an empty list
  // of slugs.
  if (toolName !== COMPOSIO_MULTI_EXECUTE_TOOL || !isRecord(input)) return undefined;
  const { tools } = input;
  if (!Array.isArray(tools)) return undefined;
  // An unnamed tool becomes "" and stays in `named`, so that `complete` can notice it.
  const named = tools.map((tool: unknown) => {
    const slug = isRecord(tool) ? tool["tool_slug"] : undefined;
    return typeof slug === "string" ? slug.trim() : "";
  });
  const slugs = [...new Set(named)].filter((slug) => slug !== "");
  // Tools named "A", "A" and one without a slug give the slugs ["A"] and `complete` false. An
  // empty batch isn't complete either.
  return { slugs, complete: named.length > 0 && !named.includes("") };
}

export interface GatedAction {
  resolved: Pick<ApprovalResolution, "decision" | "source">;
  /** Needs the user's own word, whatever the rules say. */
  mandatory: boolean;
  mode: ApprovalMode;
  /** Whether strangers' words may have reached the run. */
  steerable: boolean;
  checkerConfigured: boolean;
  newDestination: boolean;
  consequential: boolean;
  reviewOnly: boolean;
}

/** What happens to a call before it runs; "judge" hands it to the checker model. */
export function planActionGate(action: GatedAction): "allow" | "deny" | "ask" | "judge" {
  const { resolved, mode } = action;
  // The order of the checks is the policy. A denial comes first, so no mode or flag below can lift
  // it.
  if (resolved.decision === "deny") return "deny";
  if (action.mandatory) {
    // Mode "never" can't put a question to the user, so a mandatory action is denied when outside
    // words may have steered the run.
    if (mode !== "never") return "ask";
    return action.steerable ? "deny" : "allow";
  }
  // Comes after the mandatory check but before the rules, so this mode also passes over a rule
  // that says "ask".
  if (mode === "never") return "allow";
  if (resolved.decision === "ask") return "ask";
  // Without a configured checker, "auto" falls back to asking the user.
  const escalation = mode === "auto" && action.checkerConfigured ? "judge" : "ask";
  // Stands before the "always_allow" check, so a standing permission doesn't cover a new
  // destination.
  if (action.newDestination) return escalation;
  if (resolved.source === "always_allow") return "allow";
  if (action.consequential) return escalation;
  // An action that is only up for review goes to the checker if there is one. It never stops to
  // ask the user here.
  return action.reviewOnly && escalation === "judge" ? "judge" : "allow";
}

/** A checker that couldn't decide lets only harmless actions through. */
export function applyJudgeDecision(verdict: {
  decision: "pass" | "ask" | "unavailable";
  consequential: boolean;
}): "allow" | "ask" {
  if (verdict.decision === "pass") return "allow";
  // "unavailable" asks for a consequential action and allows any other; a plain "ask" holds for
  // both.
  return verdict.decision === "ask" || verdict.consequential ? "ask" : "allow";
}

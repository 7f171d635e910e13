/*
 * Decides whether a tool call may run, must be approved or is blocked under a list of rules. A
 * call is first matched against the rules one by one; the matches are then reduced to one
 * decision, together with the effect that gave it and the rules that took part. A call that runs
 * several tools goes through the same steps tool by tool, and the results are merged by
 * strictness. The check for change triggers turns the decision into a refusal text. Nothing is
 * stored between calls, so the caller passes the rules each time.
 */
import type { ActionApprovalRule } from "#contract/tools/approval-rules.ts";
import {
  connectorKindFromToolName,
  connectorToolRequiresApproval,
  type ReadOnlyHint,
} from "./tool-approval.ts";
import { UNRESTRICTED_TOOLS } from "./tool-sets.ts";

export const EMAIL_CONNECTOR_KINDS: ReadonlySet<string> = new Set([
  "gmail",
  "outlook",
  "microsoft_outlook",
]);
export const PAYMENT_CONNECTOR_KINDS: ReadonlySet<string> = new Set([
  "stripe",
  "shopify",
  "paypal",
  "square",
]);

/**
 * The keys are in lower case because they are looked up with a rule's lower-cased value. A kind or
 * a name is enough: stripe_create_price is a purchase by its kind, acme_send_mail is email by its
 * name.
 */
const categories = new Map([
  ["email", { kinds: EMAIL_CONNECTOR_KINDS, names: /send.*mail|gmail_send|outlook_send/i }],
  ["purchase", { kinds: PAYMENT_CONNECTOR_KINDS, names: /purchase|pay_|charge|checkout|buy_/i }],
]);

export interface ApprovalTool {
  name: string;
  /** Read from the name when it isn't given. */
  connectorKind?: string | undefined;
  readOnly: ReadOnlyHint;
}

interface RuledCall {
  /** In lower case. */
  site?: string | undefined;
  rules: readonly ActionApprovalRule[];
}

export type ActionCall = Omit<ApprovalTool, "name"> & RuledCall & { toolName: string };

export interface ApprovalResolution {
  decision: "allow" | "deny" | "ask";
  source: "default" | ActionApprovalRule["effect"];
  matchingRules: ActionApprovalRule[];
}

/**
 * Only the order of these numbers counts: the higher one belongs to the narrower rule.
 */
const specificities = { site: 4, tool: 3, connector: 2, category: 1 };

export function ruleSpecificity({ matchKind }: Pick<ActionApprovalRule, "matchKind">): number {
  return specificities[matchKind];
}

/**
 * An unknown category matches nothing. Calls that only read stay outside too, so a rule that
 * denies email leaves a read-only gmail_get_mail alone.
 */
function isInCategory(name: string, { toolName, readOnly }: ActionCall, connector: string) {
  const category = categories.get(name);
  if (!category || !connectorToolRequiresApproval(toolName, readOnly)) return false;
  return category.kinds.has(connector) || category.names.test(toolName);
}

function ruleMatches(rule: ActionApprovalRule, call: ActionCall): boolean {
  const tool = call.toolName.toLowerCase();
  // Through these a bot would get around a rule against any single app or tool.
  if (rule.effect === "deny" && rule.matchKind !== "site" && UNRESTRICTED_TOOLS.has(tool)) {
    return true;
  }
  const value = rule.matchValue.toLowerCase();
  // Without a given kind this is the text before the first underscore, so a kind that has an
  // underscore itself, such as microsoft_outlook, has to come with the call.
  const connector = (call.connectorKind ?? connectorKindFromToolName(tool)).toLowerCase();
  switch (rule.matchKind) {
    case "site":
      // Only the rule's side was lower-cased here, so the call must bring its site in lower case.
      // A call without a site matches no site rule.
      return call.site === value;
    case "tool":
      return tool === value;
    case "connector":
      return connector === value;
    case "category":
      return isInCategory(value, call, connector);
    default:
      // A new match kind without a case of its own fails to compile here; at run time an unknown
      // kind matches nothing.
      rule.matchKind satisfies never;
      return false;
  }
}

/** A denial always wins; else the most specific rules do, and among those the careful ones. */
export function resolveActionApprovalDetail(call: ActionCall): ApprovalResolution {
  const matchingRules = call.rules.filter((rule) => ruleMatches(rule, call));
  if (matchingRules.length === 0) return { decision: "allow", source: "default", matchingRules };
  // This comes before any ranking, so denying a connector (2) beats always allowing a site (4).
  if (matchingRules.some(({ effect }) => effect === "deny")) {
    return { decision: "deny", source: "deny", matchingRules };
  }
  const highest = Math.max(...matchingRules.map(ruleSpecificity));
  // Equal rank goes to approval: two connector rules, one allowing and one asking, give "ask". An
  // allowing tool rule (3) against an asking connector rule (2) gives "allow".
  const isAsked = matchingRules.some(
    (rule) => rule.effect === "require_approval" && ruleSpecificity(rule) === highest,
  );
  return isAsked
    ? { decision: "ask", source: "require_approval", matchingRules }
    : { decision: "allow", source: "always_allow", matchingRules };
}

export function resolveActionApproval(call: ActionCall): ApprovalResolution["decision"] {
  return resolveActionApprovalDetail(call).decision;
}

/** For one call that runs several tools; the tool that wraps them can only forbid it. */
export function resolveActionApprovalForTools({
  tools,
  wrapper,
  ...ruled
}: RuledCall & { tools: readonly ApprovalTool[]; wrapper?: ApprovalTool }): ApprovalResolution {
  const resolve = ({ name, ...tool }: ApprovalTool) =>
    resolveActionApprovalDetail({ ...tool, toolName: name, ...ruled });
  const results = tools.map(resolve);
  const wrapped = wrapper && resolve(wrapper);
  // A wrapper that would only ask is dropped together with its matching rules.
  if (wrapped?.decision === "deny") results.push(wrapped);
  // The set compares by identity, which works because every tool is resolved against the same rule
  // objects.
  const matchingRules = [...new Set(results.flatMap((result) => result.matchingRules))];
  const strictest =
    results.find(({ decision }) => decision === "deny") ??
    results.find(({ decision }) => decision === "ask");
  if (strictest) return { ...strictest, matchingRules };
  // The length is checked because `every` is true for an empty list. One tool that no rule allows
  // turns the source into "default".
  const isAlwaysAllowed =
    results.length > 0 && results.every(({ source }) => source === "always_allow");
  return { decision: "allow", source: isAlwaysAllowed ? "always_allow" : "default", matchingRules };
}

/** Why a tool can't look for changes that start a routine, or null when it can. */
export function watchToolRefusal(call: Omit<ActionCall, "site">): string | null {
  const { toolName, connectorKind, rules } = call;
  // A missing or null hint is refused as well, whatever the rules say.
  if (call.readOnly !== true) {
    return `${toolName} can change data, so a change trigger can't run it. Pick a read-only tool.`;
  }
  // No site is passed, so site rules have no effect on this decision.
  const decision = resolveActionApproval({ toolName, connectorKind, readOnly: true, rules });
  if (decision === "deny") return `${toolName} is blocked, so a change trigger can't run it.`;
  if (decision === "allow") return null;
  return `${toolName} needs approval under this space's rules, and a change check cannot ask.`;
}

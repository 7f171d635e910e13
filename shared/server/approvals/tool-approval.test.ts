/*
 * Pins down, mostly in tables, when a tool call needs approval. The first tests cover what is read
 * from a tool's name and hint, the next ones how a space's rules combine, and the last ones the
 * gate that weighs a resolved decision against other facts of an action, and the reading of
 * batched actions. The rule and gate tables start from a base object and override only what a row
 * is about, so a change to a base shifts many rows at once.
 */
import { describe, expect, test } from "vitest";
import { ActionApprovalRuleSchema } from "#contract/tools/approval-rules.ts";
import { composioBatchActions, type GatedAction, planActionGate } from "./action-gate.ts";
import {
  type ActionCall,
  resolveActionApprovalDetail,
  resolveActionApprovalForTools,
  watchToolRefusal,
} from "./approval-rules.ts";
import {
  connectorKindFromToolName,
  toolRequiresApproval,
  unattendedTriggerToolRequiresApproval,
} from "./tool-approval.ts";

// A verb counts only as a whole word between underscores, so GETAWAY is no "get" and the tool
// asks. The "_or_" in notes_find_or_make outweighs both its "find" and its read-only hint. The
// shell row passes although a connector tool with a false hint would ask, which shows that the
// exempt list is consulted first. delete_bot asks without being a connector's tool, so it has to
// be on one of the lists.
test.each([
  ["GMAIL_GET_EMAIL", true, true, false],
  ["GMAIL_GET_EMAIL", true, false, true],
  ["GMAIL_GETAWAY", true, undefined, true],
  ["notes_find_or_make", true, true, true],
  ["list_and_send", true, true, true],
  ["shell", true, false, false],
  ["delete_bot", false, undefined, true],
  ["render_plot", false, undefined, false],
])("%s (of a connector: %s, read-only: %s) needs approval: %s", (name, ofConnector, hint, asks) => {
  expect(toolRequiresApproval(name, ofConnector, hint)).toBe(asks);
});

// Shell is exempt in the table above but still asks after a webhook, because that path has its own
// list. A routine doesn't ask here for any tool.
test.each([
  ["webhook", "web_search", false],
  ["webhook", "shell", true],
  ["routine", "shell", false],
] as const)("a run that a %s started needs approval for %s: %s", (trigger, tool, asks) => {
  expect(unattendedTriggerToolRequiresApproval(trigger, tool, false, undefined)).toBe(asks);
});

test("the longest known kind that begins a tool's name is its connector", () => {
  const kinds = ["microsoft", "microsoft_outlook", "micro"];
  // Both "microsoft" and "microsoft_outlook" begin this name, and the longer one wins whatever the
  // order of the list.
  expect(connectorKindFromToolName("MICROSOFT_OUTLOOK_SEND", kinds)).toBe("microsoft_outlook");
  // Kinds are compared with an underscore after them, so "microsoft" doesn't begin
  // "microsoftware_send". With no kind found, the first part of the name is used.
  expect(connectorKindFromToolName("MICROSOFTWARE_SEND", kinds)).toBe("microsoftware");
});

/**
 * Builds a rule from "effect matchKind matchValue". The parts are split at spaces, so a value
 * can't contain one. The schema rejects a misspelt effect or kind before it can distort a test.
 */
const rule = (text: string) => {
  const [effect, matchKind, matchValue] = text.split(" ");
  const createdAt = "2030-01-01T00:00:00Z";
  return ActionApprovalRuleSchema.parse({ id: text, effect, matchKind, matchValue, createdAt });
};
const send = { toolName: "GMAIL_SEND_EMAIL", readOnly: undefined };

describe("the rules of a space", () => {
  // The columns are the rules, what differs from `send`, the decision and its source.
  // COMPOSIO_REMOTE_WORKBENCH is denied by a rule against slack, since it could reach any app, but
  // not by a rule against a site. The travel category isn't known, so denying it has no effect.
  test.each<[string[], Partial<ActionCall>, string, string]>([
    [[], {}, "allow", "default"],
    [
      ["always_allow tool Gmail_Send_Email", "require_approval connector gmail"],
      {},
      "allow",
      "always_allow",
    ],
    [
      ["always_allow connector gmail", "require_approval tool gmail_send_email"],
      {},
      "ask",
      "require_approval",
    ],
    [
      ["always_allow connector gmail", "require_approval connector gmail"],
      {},
      "ask",
      "require_approval",
    ],
    [
      ["always_allow site a.example", "deny connector GMAIL"],
      { site: "a.example" },
      "deny",
      "deny",
    ],
    [["deny site a.example"], {}, "allow", "default"],
    [["deny connector slack"], { toolName: "COMPOSIO_REMOTE_WORKBENCH" }, "deny", "deny"],
    [["deny site a.example"], { toolName: "COMPOSIO_REMOTE_WORKBENCH" }, "allow", "default"],
    [["require_approval connector slack"], { connectorKind: "Slack" }, "ask", "require_approval"],
    [["deny category email"], { toolName: "acme_send_mail" }, "deny", "deny"],
    [["deny category email"], { toolName: "gmail_get_mail", readOnly: true }, "allow", "default"],
    [["deny category purchase"], { toolName: "stripe_create_price" }, "deny", "deny"],
    [["deny category travel"], {}, "allow", "default"],
  ])("%j decide %j: %s by %s", (rules, call, decision, source) => {
    // The row's fields come after `send` and so replace its tool name or hint.
    const resolution = resolveActionApprovalDetail({ ...send, ...call, rules: rules.map(rule) });
    expect(resolution).toMatchObject({ decision, source });
  });

  test("decide a call of several tools by the strictest", () => {
    const rules = ["always_allow tool a_get", "require_approval tool b_get", "deny tool c_get"];
    const resolve = (names: string[], wrapper?: string) => {
      const tools = ["wrapper", ...names].map((name) => ({ name, readOnly: true }));
      const result = resolveActionApprovalForTools({
        tools: tools.slice(1),
        ...(wrapper !== undefined && { wrapper: { name: wrapper, readOnly: true } }),
        rules: rules.map(rule),
      });
      // The third value counts the matching rules after duplicates are removed.
      return [result.decision, result.source, result.matchingRules.length];
    };
    // Both calls match the same rule, so it counts once.
    expect(resolve(["a_get", "a_get"])).toEqual(["allow", "always_allow", 1]);
    // No rule speaks for z_get, so the whole call is no longer "always_allow".
    expect(resolve(["a_get", "z_get"])).toEqual(["allow", "default", 1]);
    expect(resolve(["a_get", "b_get", "c_get"])).toEqual(["deny", "deny", 3]);
    // A wrapper that needs approval changes nothing, and its rule isn't counted; the denied
    // wrapper below decides the call and adds its rule.
    expect(resolve(["a_get"], "b_get")).toEqual(["allow", "always_allow", 1]);
    expect(resolve(["a_get"], "c_get")).toEqual(["deny", "deny", 2]);
    expect(resolve([])).toEqual(["allow", "default", 0]);
  });

  test("decide which tools may look for changes", () => {
    const rules = ["deny tool a_get", "require_approval tool b_get"].map(rule);
    const refusal = (toolName: string, readOnly?: boolean) =>
      watchToolRefusal({ toolName, readOnly, rules });
    expect(refusal("c_get", true)).toBeNull();
    // No rule names c_get: the missing hint alone is enough for a refusal.
    expect(refusal("c_get")).toContain("c_get can change data");
    expect(refusal("a_get", true)).toContain("a_get is blocked");
    expect(refusal("b_get", true)).toContain("b_get needs approval");
  });
});

/**
 * The gate allows this action as it stands, so another outcome in the table comes from the fields
 * of its row.
 */
const harmless: GatedAction = {
  resolved: { decision: "allow", source: "default" },
  mandatory: false,
  mode: "auto",
  steerable: false,
  checkerConfigured: true,
  newDestination: false,
  consequential: false,
  reviewOnly: false,
};
const alwaysAllowed = { decision: "allow", source: "always_allow" } as const;
const denied = { decision: "deny", source: "deny" } as const;
const asked = { decision: "ask", source: "require_approval" } as const;

// A denial holds even in the mode "never". A mandatory approval asks despite an allowing rule; in
// the mode "never" it lets the action pass, unless the action is steerable, which denies it. An
// allowing rule spares a consequential action the judge, but not one with a new destination.
// Without a configured checker, a consequential action is put to the user instead of the judge.
test.each<[Partial<GatedAction>, string]>([
  [{}, "allow"],
  [{ resolved: denied, mode: "never" }, "deny"],
  [{ mandatory: true, resolved: alwaysAllowed }, "ask"],
  [{ mandatory: true, mode: "never" }, "allow"],
  [{ mandatory: true, mode: "never", steerable: true }, "deny"],
  [{ resolved: asked }, "ask"],
  [{ resolved: asked, mode: "never", consequential: true }, "allow"],
  [{ newDestination: true, resolved: alwaysAllowed }, "judge"],
  [{ consequential: true, resolved: alwaysAllowed }, "allow"],
  [{ consequential: true }, "judge"],
  [{ consequential: true, checkerConfigured: false }, "ask"],
  [{ consequential: true, mode: "ask" }, "ask"],
  [{ reviewOnly: true }, "judge"],
  [{ reviewOnly: true, mode: "ask" }, "allow"],
])("the gate for %j: %s", (action, outcome) => {
  // The merge is shallow, so a row that sets `resolved` replaces the whole decision.
  expect(planActionGate({ ...harmless, ...action })).toBe(outcome);
});

const read = (tools: unknown) => composioBatchActions("COMPOSIO_MULTI_EXECUTE_TOOL", { tools });

test("the actions of a batch, and whether all could be told", () => {
  const [a, b] = [{ tool_slug: " A " }, { tool_slug: "B" }];
  // Slugs are trimmed, and a repeated one is listed once.
  expect(read([a, b, a])).toEqual({ slugs: ["A", "B"], complete: true });
  // Entries without a slug clear the flag, but the slugs that could be read are kept.
  expect(read([a, {}, null])).toEqual({ slugs: ["A"], complete: false });
  // An empty batch is not complete, so it can't pass for one whose actions are all known.
  expect(read([])).toEqual({ slugs: [], complete: false });
  // Undefined means that this is no batch at all: the tools aren't a list, or another tool is
  // called.
  expect(read("A")).toBeUndefined();
  expect(composioBatchActions("shell", { tools: [a] })).toBeUndefined();
});

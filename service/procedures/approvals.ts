/*
 * Keeps one record for each owner, with an approval mode and a list of rules, and lets callers
 * read and change both. Every procedure goes through find, which settles the owner from the scope
 * and makes the record on first use, so even a read can write. Changes save a copy of the whole
 * record.
 */
import { randomUUID } from "node:crypto";
import type { SettingsScopeInput } from "#contract/primitives.ts";
import type { ActionApprovalRule, ApprovalMode } from "#contract/tools/approval-rules.ts";
import { type Context, notFound, ok, type Procedures, type Service } from "../context.ts";

interface Approvals {
  /** The owner: an account, or one of its spaces. */
  id: string;
  mode: ApprovalMode;
  rules: ActionApprovalRule[];
}

const exampleRules = [
  { effect: "always_allow", matchKind: "tool", matchValue: "web_search" },
  { effect: "deny", matchKind: "site", matchValue: "ads.example.com" },
  { effect: "require_approval", matchKind: "category", matchValue: "purchase" },
] as const;

/**
 * Both flags follow from the mode, so they can't contradict it: "ask" gives false for both.
 */
const toSettings = ({ mode }: Approvals) => ({
  mode,
  enabled: mode === "auto",
  skipApprovals: mode === "never",
  checkerAvailable: true,
});

/** The approval mode and the standing rules. */
export function approvals({ store, scopes }: Service) {
  const table = store.table<Approvals>("approvals");

  function find(context: Context, input: SettingsScopeInput | undefined): Approvals {
    const id = scopes.ownerOf(context, "confirmations", input?.scope);
    const { createdAt } = context.user;
    // These get new ids on every call but are used only if nothing is stored yet. Saving them at
    // once keeps their ids valid for a later remove.
    const rules = exampleRules.map((rule) => ({ ...rule, id: randomUUID(), createdAt }));
    return table.get(id) ?? table.save({ id, mode: "ask", rules });
  }

  return {
    autoReview: {
      get: ({ input, context }) => toSettings(find(context, input)),
      set({ input, context }) {
        // Used only when no mode is given. Here skipApprovals wins over enabled, and with neither
        // set the mode is "ask".
        const olderForm = input.skipApprovals ? "never" : input.enabled ? "auto" : "ask";
        return toSettings(table.save({ ...find(context, input), mode: input.mode ?? olderForm }));
      },
    },
    approvalRules: {
      list: ({ input, context }) => find(context, input).rules,
      set({ input: { scope, ...wanted }, context }) {
        const own = find(context, { scope });
        const old = own.rules.find(
          ({ matchKind, matchValue }) =>
            matchKind === wanted.matchKind &&
            matchValue.toLowerCase() === wanted.matchValue.toLowerCase(),
        );
        // The order matters: an old rule keeps its id and createdAt, while the wanted effect and
        // spelling replace the old ones.
        const rule = { id: randomUUID(), createdAt: new Date().toISOString(), ...old, ...wanted };
        const rules = old ? own.rules.with(own.rules.indexOf(old), rule) : [...own.rules, rule];
        table.save({ ...own, rules });
        return rule;
      },
      remove({ input, context }) {
        const own = find(context, input);
        if (!own.rules.some(({ id }) => id === input.id)) notFound("This rule");
        table.save({ ...own, rules: own.rules.filter(({ id }) => id !== input.id) });
        return ok;
      },
    },
  } satisfies Procedures;
}

import { useRef } from "react";
import type { ActionApprovalRule } from "#contract/tools/approval-rules.ts";
import { useI18n } from "#i18n/t.ts";
import { useAction } from "#ui/hooks/use-action.ts";
import { useLoad } from "#ui/hooks/use-load.ts";
import { settingsKey, settingsRpc, type SettingsTarget } from "#ui/settings/settings-target.ts";

export function useApprovalRules(target: SettingsTarget) {
  const { t } = useI18n();
  const call = settingsRpc(target);
  const { scope } = target;
  const rules = useLoad((signal) => call("approvalRules/list", { scope }, { signal }), {
    key: settingsKey(target),
  });
  const saving = useAction();
  const onFailure = { fallback: t("Could not save that preference") };
  /** What a choice finds that had to wait: by the id in its row, the present one, or none any more. */
  const ids = useRef(new Map<string, string | undefined>());

  async function setEffect(rule: ActionApprovalRule, effect: "always_allow" | "deny") {
    const { matchKind, matchValue } = rule;
    if (matchKind === "category" || (effect === rule.effect && !saving.isBusy)) return;
    await saving.enqueue(async () => {
      const saved = await call("approvalRules/set", { scope, effect, matchKind, matchValue });
      ids.current.set(rule.id, saved.id);
      rules.set((list) => list && withRuleReplaced(list, rule, saved));
    }, onFailure);
  }

  const remove = (rule: ActionApprovalRule) =>
    saving.enqueue(async () => {
      const id = ids.current.has(rule.id) ? ids.current.get(rule.id) : rule.id;
      if (id === undefined) return;
      await call("approvalRules/remove", { scope, id });
      ids.current.set(rule.id, undefined);
      rules.set((list) => list?.filter((each) => each.id !== id));
    }, onFailure);

  return { rules, saving, setEffect, remove };
}

/** The server keeps one rule for a match, so the saved rule also replaces the old one's twins. */
function withRuleReplaced(
  list: ActionApprovalRule[],
  old: ActionApprovalRule,
  saved: ActionApprovalRule,
) {
  const isTwin = ({ matchKind, matchValue }: ActionApprovalRule) =>
    matchKind === old.matchKind && matchValue === old.matchValue;
  const place = list.find(({ id }) => id === old.id) ?? list.find(isTwin);
  if (!place) return [...list, saved]; // it was removed a moment before
  return list.flatMap((rule) => (rule === place ? [saved] : isTwin(rule) ? [] : [rule]));
}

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

  async function setEffect(rule: ActionApprovalRule, effect: "always_allow" | "deny") {
    const { matchKind, matchValue } = rule;
    if (matchKind === "category" || effect === rule.effect) return;
    await saving.run(async () => {
      const saved = await call("approvalRules/set", { scope, effect, matchKind, matchValue });
      rules.set((list) => list && withRuleReplaced(list, rule, saved));
    }, onFailure);
  }

  const remove = ({ id }: ActionApprovalRule) =>
    saving.run(async () => {
      await call("approvalRules/remove", { scope, id });
      rules.set((list) => list?.filter((rule) => rule.id !== id));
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
  return list.flatMap((rule) => (rule === place ? [saved] : isTwin(rule) ? [] : [rule]));
}

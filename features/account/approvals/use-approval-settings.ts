import type { ActionAutoReviewSettings, ApprovalMode } from "#contract/tools/approval-rules.ts";
import { useI18n } from "#i18n/t.ts";
import { useAction } from "#ui/hooks/use-action.ts";
import { hasSettled, useLoad } from "#ui/hooks/use-load.ts";
import { settingsKey, settingsRpc, type SettingsTarget } from "#ui/settings/settings-target.ts";

export type ApprovalSettings = ReturnType<typeof useApprovalSettings>;

/** The approval mode and the number of rules. While not `enabled` it is empty and loads nothing. */
export function useApprovalSettings(target: SettingsTarget, enabled = true) {
  const { t } = useI18n();
  const call = settingsRpc(target);
  const { scope } = target;
  const saving = useAction();
  const load = useLoad(
    async (signal) => {
      const [settings, rules] = await Promise.all([
        call("autoReview/get", { scope }, { signal }),
        call("approvalRules/list", { scope }, { signal }),
      ]);
      return { settings, ruleCount: rules.length };
    },
    // A load during a save could read the old mode, so loading pauses until the save has ended.
    {
      key: enabled ? settingsKey(target) : "off",
      enabled: enabled && !saving.isBusy,
      remember: "approvals",
    },
  );
  const settings = load.data?.settings ?? null;

  const show = (shown: ActionAutoReviewSettings) =>
    load.set((last) => last && { ...last, settings: shown });

  async function setMode(mode: ApprovalMode) {
    if (!settings || mode === settings.mode) return;
    await saving.run(
      async () => {
        show({ ...settings, mode });
        await call("autoReview/set", { scope, mode }).then(show, (failure: unknown) => {
          show(settings);
          throw failure;
        });
      },
      { alert: t("Could not save that preference") },
    );
  }

  return {
    settings,
    ruleCount: load.data?.ruleCount ?? 0,
    loadError: load.error ?? null,
    hasSettled: hasSettled(load),
    pending: saving.isBusy,
    setMode,
    retry: load.retry,
  };
}

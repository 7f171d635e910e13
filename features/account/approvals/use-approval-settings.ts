import { useSyncExternalStore } from "react";
import type { ActionAutoReviewSettings, ApprovalMode } from "#contract/tools/approval-rules.ts";
import { useI18n } from "#i18n/t.ts";
import { createStore } from "#shared/state/store.ts";
import { useAction } from "#ui/hooks/use-action.ts";
import { hasSettled, useLoad } from "#ui/hooks/use-load.ts";
import { settingsKey, settingsRpc, type SettingsTarget } from "#ui/settings/settings-target.ts";

export type ApprovalSettings = ReturnType<typeof useApprovalSettings>;

/** Those whose mode is being saved, maybe by a screen that has been left since. */
const savedTargets = createStore<readonly string[]>([]);

/** The approval mode and the number of rules. While not `enabled` it is empty and loads nothing. */
export function useApprovalSettings(target: SettingsTarget, enabled = true) {
  const { t } = useI18n();
  const call = settingsRpc(target);
  const { scope } = target;
  const saving = useAction();
  const ownKey = settingsKey(target);
  const isSaving = useSyncExternalStore(savedTargets.subscribe, savedTargets.read).includes(ownKey);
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
      key: enabled ? ownKey : "off",
      enabled: enabled && !isSaving,
      remember: "approvals",
    },
  );
  const settings = load.data?.settings ?? null;

  const show = (shown: ActionAutoReviewSettings) =>
    load.set((last) => last && { ...last, settings: shown });

  async function setMode(mode: ApprovalMode) {
    if (!settings || isSaving || mode === settings.mode) return;
    await saving.run(
      async () => {
        savedTargets.set([...savedTargets.read(), ownKey]);
        show({ ...settings, mode });
        const showStored = (failure: unknown) => {
          show(settings);
          throw failure;
        };
        await call("autoReview/set", { scope, mode })
          .then(show, showStored)
          .finally(() => savedTargets.set(savedTargets.read().filter((key) => key !== ownKey)));
      },
      { alert: t("Could not save that preference") },
    );
  }

  return {
    settings,
    ruleCount: load.data?.ruleCount ?? 0,
    loadError: load.error ?? null,
    hasSettled: hasSettled(load),
    pending: isSaving,
    setMode,
    retry: load.retry,
  };
}

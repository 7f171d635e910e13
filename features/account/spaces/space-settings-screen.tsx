import type { SpaceSetting } from "#contract/primitives.ts";
import { useI18n } from "#i18n/t.ts";
import { NotFoundScreen } from "#ui/frame/not-found-screen.tsx";
import { useRouteParams } from "#ui/frame/use-route-params.ts";
import { RowBesideSwitch } from "#ui/settings/row-beside-switch.tsx";
import { SettingsGroup } from "#ui/settings/settings-group.tsx";
import { SettingsPage } from "#ui/settings/settings-page.tsx";
import { SettingsStatus } from "#ui/settings/settings-status.tsx";
import { settingsTarget } from "#ui/settings/settings-target.ts";
import { ApprovalModeRow, ApprovalRulesRow } from "../approvals/approval-rows.tsx";
import { useApprovalSettings } from "../approvals/use-approval-settings.ts";
import { useSpaceOverrides } from "./use-space-overrides.ts";

export function SpaceSettings() {
  const target = settingsTarget(useRouteParams()["spaceId"]);
  return target.scope === "space" ? (
    <SpaceOverrides spaceId={target.spaceId} />
  ) : (
    <NotFoundScreen />
  );
}

function SpaceOverrides({ spaceId }: { spaceId: string }) {
  const { t } = useI18n();
  const { overrides, saving, customize, open } = useSpaceOverrides(spaceId);
  const isOwn = (setting: SpaceSetting) => overrides.data?.includes(setting) ?? false;
  const approvals = useApprovalSettings(settingsTarget(spaceId), isOwn("confirmations"));

  function row(setting: SpaceSetting, title: string) {
    const isApprovals = setting === "confirmations";
    const opens = isOwn(setting) && !isApprovals;
    return (
      <RowBesideSwitch
        title={title}
        chevron={opens}
        onPress={opens ? () => open(setting) : undefined}
        switchProps={{
          accessibilityLabel: t("Customize {setting}", { setting: title }),
          value: isOwn(setting),
          disabled: !overrides.data || saving.isBusy || (isApprovals && approvals.pending),
          onValueChange: (isOn) => void customize(setting, isOn),
        }}
      />
    );
  }

  return (
    <SettingsPage>
      {(saving.error ?? overrides.error) ? (
        <SettingsStatus load={overrides} action={saving} />
      ) : null}
      <SettingsGroup label={t("Customize")}>
        {row("models", t("Models"))}
        {row("voice", t("Voice"))}
        {row("confirmations", t("Approvals"))}
        {row("credentials", t("Vault"))}
      </SettingsGroup>
      {isOwn("confirmations") ? (
        <SettingsGroup>
          <ApprovalModeRow approvals={approvals} disabled={saving.isBusy} />
          {approvals.ruleCount > 0 ? (
            <ApprovalRulesRow
              count={approvals.ruleCount}
              disabled={saving.isBusy}
              onPress={() => open("confirmations")}
            />
          ) : null}
        </SettingsGroup>
      ) : null}
    </SettingsPage>
  );
}

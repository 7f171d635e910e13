/*
 * Lists the rows that lead from the account screen to its other settings. Every route goes through
 * `open`, which picks the way to navigate, and `disabled` reaches each row, so none can be pressed
 * while the screen is busy.
 */
import { type Href, useRouter } from "expo-router";
import { useI18n } from "#i18n/t.ts";
import { openInOwnSpace } from "#ui/frame/open-in-own-space.ts";
import { isSettingsLink, openFromSettingsSheet } from "#ui/frame/settings-sheet.ts";
import { SettingsGroup } from "#ui/settings/settings-group.tsx";
import { SettingsRow } from "#ui/settings/settings-row.tsx";
import { ApprovalModeRow, ApprovalRulesRow } from "../approvals/approval-rows.tsx";
import type { ApprovalSettings } from "../approvals/use-approval-settings.ts";

interface LinksGroupProps {
  approvals: ApprovalSettings;
  hasWallet: boolean;
  disabled: boolean;
}

/** The ways to the other settings of the account. */
export function LinksGroup({ approvals, hasWallet, disabled }: LinksGroupProps) {
  const { t } = useI18n();
  const router = useRouter();

  // Settings links are pushed on the current router. Other routes go through
  // `openFromSettingsSheet`, with `openInOwnSpace` doing the push.
  function open(route: Href & string) {
    if (isSettingsLink(route)) router.navigate(route);
    else openFromSettingsSheet({ push: openInOwnSpace }, route);
  }
  // A plain function that returns an element. As a component defined in here it would be a new
  // type on each render, and its rows would remount.
  const link = (title: string, route: Href & string) => (
    <SettingsRow title={title} chevron disabled={disabled} onPress={() => open(route)} />
  );

  // The rules row needs at least one rule, and the wallet row a wallet; the other rows are fixed.
  return (
    <SettingsGroup>
      {link(t("Artifacts"), "/artifacts")}
      {link(t("Models"), "/models")}
      {link(t("Voice"), "/voice")}
      <ApprovalModeRow approvals={approvals} disabled={disabled} />
      {approvals.ruleCount > 0 ? (
        <ApprovalRulesRow
          count={approvals.ruleCount}
          disabled={disabled}
          onPress={() => open("/approvals")}
        />
      ) : null}
      {link(t("Vault"), "/vault")}
      {hasWallet ? link(t("Wallet"), "/wallet") : null}
      {link(t("Integrations"), "/integrations")}
      {link(t("Skills"), "/skills")}
      {link(t("Messaging"), "/messaging")}
      {link(t("AI data sharing"), "/ai-data-sharing")}
    </SettingsGroup>
  );
}

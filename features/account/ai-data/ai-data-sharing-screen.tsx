import { AI_DATA_DISCLOSURES } from "#contract/account/ai-disclosures.ts";
import { useI18n } from "#i18n/t.ts";
import { SettingsGroup } from "#ui/settings/settings-group.tsx";
import { SettingsPage } from "#ui/settings/settings-page.tsx";
import { SettingsRow } from "#ui/settings/settings-row.tsx";
import { SettingsEmpty, SettingsStatus } from "#ui/settings/settings-status.tsx";
import { SettingsSwitch } from "#ui/settings/settings-switch.tsx";
import { aiDataSharingPlaceholder, aiPrivacyLinks, groupAiRecipients } from "./ai-recipients.ts";
import { useAiConsent } from "./use-ai-consent.ts";

/** Which outside AI services may receive the person's data. */
export function AiDataSharing() {
  const { t } = useI18n();
  const { status, isChanging, allow, revoke, withdrawAll, openPolicy } = useAiConsent();
  const placeholder = aiDataSharingPlaceholder(status.data ?? null, status.error !== undefined);
  const recipients = status.data?.recipients ?? [];
  const ownPolicy = status.data?.privacyUrl;
  const policies = [
    ...aiPrivacyLinks(recipients),
    ...(ownPolicy ? [{ name: "Velmorix", url: ownPolicy }] : []),
  ];
  const labels = { model: t("AI models"), voice: t("Voice"), memory: t("Memory") };

  return (
    <SettingsPage>
      {placeholder === "empty" ? (
        <SettingsEmpty text={t("No AI services configured.")} />
      ) : placeholder ? (
        <SettingsStatus load={status} />
      ) : null}
      {groupAiRecipients(recipients).map(({ use, recipients: ofUse }) => (
        <SettingsGroup key={use} label={labels[use]} footer={t(AI_DATA_DISCLOSURES[use])}>
          {ofUse.map((recipient) => (
            <SettingsSwitch
              key={recipient.key}
              label={recipient.name}
              detail={recipient.detail}
              accessibilityLabel={t("Allow {name} on mobile", { name: recipient.name })}
              value={recipient.allowed}
              disabled={isChanging}
              onChange={(isOn) => void (isOn ? allow(recipient) : revoke(recipient.key))}
            />
          ))}
        </SettingsGroup>
      ))}
      <SettingsGroup label={t("Privacy policies")}>
        {policies.map(({ name, url }) => (
          <SettingsRow
            key={`${name} ${url}`}
            title={name}
            accessibilityRole="link"
            chevron
            onPress={() => void openPolicy(url)}
          />
        ))}
      </SettingsGroup>
      {status.data ? (
        <SettingsGroup>
          <SettingsRow
            title={t("Withdraw all permissions")}
            destructive
            disabled={isChanging}
            dimmed={isChanging}
            onPress={() => void withdrawAll()}
          />
        </SettingsGroup>
      ) : null}
    </SettingsPage>
  );
}

import { StyleSheet, Text, View } from "react-native";
import type { AutomatedSender } from "#contract/bots/external-conversations.ts";
import { useI18n } from "#i18n/t.ts";
import { AUTOMATED_SENDER_MODES } from "#shared/account/team-conversation.ts";
import { FormField } from "#ui/forms/form-field.tsx";
import { ChoiceRow } from "#ui/settings/menu-rows.tsx";
import { SettingsFooter, SettingsGroup, SettingsSection } from "#ui/settings/settings-group.tsx";
import { SettingsRow } from "#ui/settings/settings-row.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { typeScale } from "#ui/theme/tokens.ts";
import type { PolicyForm } from "./use-policy-form.ts";

/** What the bot does with the programs that post into a conversation. */
export function AutomatedSenders({ form }: { form: PolicyForm }) {
  const { t } = useI18n();
  const labels = {
    ignore: t("Ignore"),
    rollup: t("Group updates"),
    action: t("Always act"),
    user: t("Treat like a person"),
  };
  const modes = AUTOMATED_SENDER_MODES.map((key) => ({ key, label: labels[key] }));

  if (form.senders.length === 0) {
    return (
      <SettingsSection label={t("Automated senders")}>
        <SettingsFooter>{t("Automated senders will appear after they post here.")}</SettingsFooter>
      </SettingsSection>
    );
  }
  return (
    <SettingsGroup label={t("Automated senders")}>
      {form.senders.map((sender) => (
        <View key={sender.id}>
          <ChoiceRow
            label={sender.name}
            choices={modes}
            value={form.modeOf(sender)}
            disabled={form.saving.isBusy}
            onChange={(mode) => form.setMode(sender, mode)}
          />
          {form.modeOf(sender) === "rollup" ? <HoursRow form={form} sender={sender} /> : null}
        </View>
      ))}
    </SettingsGroup>
  );
}

function HoursRow({ form, sender }: { form: PolicyForm; sender: AutomatedSender }) {
  const { t } = useI18n();
  const { mutedForeground } = useMobileTokens();
  return (
    <SettingsRow
      title={t("Every")}
      style={styles.row}
      trailing={
        <View style={styles.hours}>
          <View style={styles.field}>
            <FormField
              isOnCard
              label={t("{sender} rollup hours", { sender: sender.name })}
              placeholder=""
              keyboardType="number-pad"
              returnKeyType="done"
              value={form.hoursOf(sender)}
              editable={!form.saving.isBusy}
              onChangeText={(text) => form.typeHours(sender, text)}
              style={styles.number}
            />
          </View>
          <Text style={[typeScale.body, { color: mutedForeground }]}>{t("hours")}</Text>
        </View>
      }
    />
  );
}

const styles = StyleSheet.create({
  row: { paddingTop: 0 },
  hours: { flexDirection: "row", alignItems: "center", gap: 8 },
  field: { width: 84 },
  number: { textAlign: "center" },
});

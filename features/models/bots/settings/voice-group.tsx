/*
 * Shows the voice settings of a bot, which are stored in two ways. The switch for reading aloud
 * edits the working copy and so waits for "Save", while a device voice is stored as soon as it is
 * picked. The voice row appears only while device voice is on, and becomes an error, a plain value
 * or a list of choices.
 */
import { StyleSheet, Text } from "react-native";
import { voiceLabel } from "#features/voice/reading/device-voices.ts";
import { useI18n } from "#i18n/t.ts";
import { ChoiceRow } from "#ui/settings/menu-rows.tsx";
import { SettingsGroup } from "#ui/settings/settings-group.tsx";
import { SettingsRow } from "#ui/settings/settings-row.tsx";
import { SettingsSwitch } from "#ui/settings/settings-switch.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { typeScale } from "#ui/theme/tokens.ts";
import type { BotSettings } from "./use-bot-settings.ts";
import { useDeviceVoice } from "./use-device-voice.ts";

export function VoiceGroup({ settings: { bot, copy, instant, edit } }: { settings: BotSettings }) {
  const { t } = useI18n();
  // The sample speaks the name from the instant settings, because saving a name there does not
  // change `bot.name` in the form.
  const device = useDeviceVoice(bot.id, instant.name.value);
  return (
    <SettingsGroup label={t("Voice")}>
      <SettingsSwitch
        label={t("Read replies aloud")}
        value={copy.autoSpeak}
        onChange={(autoSpeak) => edit({ autoSpeak })}
      />
      {device.isOn ? <DeviceVoiceRow {...device} /> : null}
    </SettingsGroup>
  );
}

function DeviceVoiceRow(props: ReturnType<typeof useDeviceVoice>) {
  const { voices, chosen, error, retry, chooseVoice } = props;
  const { t } = useI18n();
  const { destructive } = useMobileTokens();
  const label = t("Device voice");
  // Errors come first, so a failed save hides the choices as well. Pressing the row loads again,
  // which also brings back the stored voice and clears the save error.
  if (error) {
    return (
      <SettingsRow
        title={label}
        accessibilityLabel={label}
        accessibilityValue={{ text: error }}
        trailing={
          <Text role="alert" numberOfLines={1} style={[styles.error, { color: destructive }]}>
            {error}
          </Text>
        }
        onPress={retry}
      />
    );
  }
  const choices = voices.map((voice) => ({ key: voice.identifier, label: voiceLabel(voice) }));
  // With no voice or just one there is nothing to pick. One voice that was never chosen shows as
  // "Default", not by its own label.
  if (choices.length < 2) {
    const shown = choices.find(({ key }) => key === chosen)?.label ?? t("Default");
    return <SettingsRow title={label} value={shown} />;
  }
  return (
    <ChoiceRow
      label={label}
      choices={choices}
      value={chosen}
      onChange={(identifier) => void chooseVoice(identifier)}
    />
  );
}

const styles = StyleSheet.create({ error: { ...typeScale.secondary, maxWidth: "60%" } });

/*
 * Shows a bot's instructions in a field that grows with its text, with a menu of earlier versions
 * in the heading. Typing goes through `edit` into the working copy and waits for Save, while
 * choosing a version calls `restore`, which asks first and then stores it without Save.
 */
import { StyleSheet, View } from "react-native";
import { BOT_INSTRUCTIONS_MAX_LENGTH } from "#contract/text-limits.ts";
import { useI18n } from "#i18n/t.ts";
import { MenuPickerMenu } from "#ui/controls/menu.tsx";
import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { SettingsSection } from "#ui/settings/settings-group.tsx";
import { SettingsSectionHeading } from "../settings-section-heading.tsx";
import { GrowingTextInput } from "./growing-text-input.tsx";
import type { BotSettings } from "./use-bot-settings.ts";

export function InstructionsSection({ settings }: { settings: BotSettings }) {
  const { t } = useI18n();
  return (
    <SettingsSection>
      <SettingsSectionHeading button={<HistoryButton settings={settings} />}>
        {t("Instructions")}
      </SettingsSectionHeading>
      <GrowingTextInput
        label={t("Instructions")}
        placeholder=""
        value={settings.copy.instructions}
        maxLength={BOT_INSTRUCTIONS_MAX_LENGTH}
        editable={!settings.isSaving}
        onChangeText={(instructions) => settings.edit({ instructions })}
      />
    </SettingsSection>
  );
}

function HistoryButton({ settings: { history, restore } }: { settings: BotSettings }) {
  const { t } = useI18n();
  // The history is also empty while the instructions have unsaved edits, so the button goes away
  // during typing and comes back once the text is as stored.
  if (history.length === 0) return null;

  function choose(key: string) {
    // The menu gives back only the key, so the version is looked up by its id. One that has left
    // the history meanwhile is ignored.
    const version = history.find(({ id }) => id === key);
    if (version) void restore(version);
  }

  // The inner view has the role of a button but no press handler, as the menu around it takes the
  // press.
  return (
    <View style={styles.anchor}>
      <MenuPickerMenu
        label={t("Instruction history")}
        choices={history.map(({ id, createdAt, reason }) => ({
          key: id,
          label: `${new Date(createdAt).toLocaleString()} (${reason})`,
        }))}
        onChange={choose}
      >
        <View
          accessible
          role="button"
          tabIndex={0}
          aria-label={t("Instruction history")}
          style={styles.button}
        >
          <NativeSymbol ios="clock" android="time-outline" size={22} />
        </View>
      </MenuPickerMenu>
    </View>
  );
}

/**
 * The height of 44 must match what `SettingsSectionHeading` takes back with its margins. A taller
 * button would move the heading and the field below it.
 */
const styles = StyleSheet.create({
  anchor: { width: 44 },
  button: { height: 44, borderRadius: 12, alignItems: "center", justifyContent: "center" },
});

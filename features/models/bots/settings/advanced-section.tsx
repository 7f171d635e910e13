/*
 * Lays out the settings for model, computer, voice, permissions and description, and the actions
 * to export the bot or clear its conversation. It keeps no state of its own: values come from the
 * `settings` object and changes go back into it. The thinking level, computer mode and description
 * pass through `edit` into the working copy, which waits for Save. The two permission switches
 * have an `update` each and don't go through that copy.
 */
import { BOT_DESCRIPTION_MAX_LENGTH } from "#contract/text-limits.ts";
import { ComputerModePicker } from "#features/computer/computer-mode-picker.tsx";
import { useI18n } from "#i18n/t.ts";
import type { Load } from "#ui/hooks/use-load.ts";
import { SettingsGroup, SettingsSection } from "#ui/settings/settings-group.tsx";
import { SettingsRow } from "#ui/settings/settings-row.tsx";
import { SettingsSwitch } from "#ui/settings/settings-switch.tsx";
import type { ModelData } from "./bot-model.ts";
import { GrowingTextInput } from "./growing-text-input.tsx";
import { ModelGroup } from "./model-group.tsx";
import type { BotSettings } from "./use-bot-settings.ts";
import { VoiceGroup } from "./voice-group.tsx";

/**
 * `models` is the whole load and not just its data, since `ModelGroup` shows its error too.
 */
interface AdvancedSectionProps {
  settings: BotSettings;
  models: Load<ModelData>;
}

export function AdvancedSection({ settings, models }: AdvancedSectionProps) {
  const { t } = useI18n();
  // `isSaving` locks the fields of the copy, so that nothing is typed while it is being stored.
  // `isBusy` keeps the conversation from being cleared while other work is under way.
  const { copy, instant, edit, isSaving, isBusy } = settings;

  // Until the models have loaded, `commercialMode` is undefined and the voice group is drawn. It
  // goes away if the loaded account turns out to have that mode.
  return (
    <>
      <ModelGroup
        models={models}
        botId={settings.bot.id}
        currentKey={settings.currentKey}
        thinkingLevel={copy.thinkingLevel}
        onSelectModel={settings.selectModel}
        onEdit={edit}
      />
      <SettingsSection label={t("Computer")}>
        <ComputerModePicker
          plain
          value={copy.computerMode}
          disabled={isSaving}
          onChange={(computerMode) => edit({ computerMode })}
        />
      </SettingsSection>
      {models.data?.me.commercialMode ? null : <VoiceGroup settings={settings} />}
      <SettingsGroup label={t("Permissions")}>
        <SettingsSwitch
          label={t("Allow cross-space bot communication")}
          value={instant.crossSpace.value}
          onChange={instant.crossSpace.update}
        />
        <SettingsSwitch
          label={t("Manage the bots it creates")}
          value={instant.managesBots.value}
          onChange={instant.managesBots.update}
        />
      </SettingsGroup>
      <SettingsSection label={t("Description")}>
        <GrowingTextInput
          label={t("Description")}
          placeholder={t("What this bot is for")}
          value={copy.description}
          maxLength={BOT_DESCRIPTION_MAX_LENGTH}
          editable={!isSaving}
          onChangeText={(description) => edit({ description })}
        />
      </SettingsSection>
      <SettingsGroup>
        <SettingsRow
          title={t("Export")}
          dimmed={isBusy}
          onPress={() => void settings.exportBot()}
        />
        <SettingsRow
          title={t("Clear conversation")}
          destructive
          dimmed={isBusy}
          disabled={isBusy}
          onPress={() => void settings.clearConversation()}
        />
      </SettingsGroup>
    </>
  );
}

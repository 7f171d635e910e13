/*
 * Shows the settings page of a bot that is already loaded, with the editable state in one
 * `useBotSettings` result that is handed down to the sections. Name, title and notifications are
 * stored on their own as they change, while edits of the look, the instructions and more gather in
 * a working copy for the Save button in the page's bar. The lower part waits for the context
 * cards, and its advanced section is scrolled into view if it was opened for a model.
 */
import { useRef } from "react";
import { type LayoutChangeEvent, type ScrollViewInstance, StyleSheet, View } from "react-native";
import type { Bot } from "#contract/bots/bot.ts";
import { BOT_NAME_MAX_LENGTH, BOT_TITLE_MAX_LENGTH } from "#contract/text-limits.ts";
import { useI18n } from "#i18n/t.ts";
import { NativeActionButton } from "#ui/controls/button.tsx";
import type { Load } from "#ui/hooks/use-load.ts";
import { SettingsGroup } from "#ui/settings/settings-group.tsx";
import { SettingsPage } from "#ui/settings/settings-page.tsx";
import { SettingsRow } from "#ui/settings/settings-row.tsx";
import { SettingsError, SettingsLoading } from "#ui/settings/settings-status.tsx";
import { SettingsSwitch } from "#ui/settings/settings-switch.tsx";
import { AvatarButton } from "../avatar/avatar-button.tsx";
import { BotContextCards } from "../context/bot-context-cards.tsx";
import type { BotContext } from "../context/use-bot-context.ts";
import { ProfileEditDialog } from "../profile-edit-dialog.tsx";
import { AdvancedSection } from "./advanced-section.tsx";
import type { ModelData } from "./bot-model.ts";
import { InstructionsSection } from "./instructions-section.tsx";
import { type BotSettings, useBotSettings } from "./use-bot-settings.ts";
import { useModelParams } from "./use-model-params.ts";

interface BotSettingsFormProps {
  /**
   * Must be there already, unlike `models`, which may still be loading or have failed and is
   * therefore passed as a load.
   */
  loaded: Bot;
  models: Load<ModelData>;
  context: BotContext;
  /** Whether the cards have arrived, so that they won't push away what stands below them. */
  isWhole: boolean;
}

/**
 * Can be drawn early: with `isWhole` false, the identity, instructions and notifications are
 * usable above a loading mark.
 */
export function BotSettingsForm({ loaded, models, context, isWhole }: BotSettingsFormProps) {
  const { t } = useI18n();
  const settings = useBotSettings(loaded, models.data);
  const advanced = useModelParams(settings.selectModel);
  const page = useRef<ScrollViewInstance>(null);
  // A ref, as a change of it needs no redraw. Layout events come again whenever the section
  // changes its size, for instance when it is expanded, and without this mark each of them would
  // pull the page back.
  const hasScrolled = useRef(false);
  const { notify } = settings.instant;
  // A running save counts as well, so that the button stays in the bar to say that it is saving.
  const needsSave = settings.isDirty || settings.isSaving;

  function scrollToAdvanced({ nativeEvent }: LayoutChangeEvent) {
    if (!advanced.isOpenedForModel || hasScrolled.current) return;
    hasScrolled.current = true;
    // Leaves 12 points above the section: one that is laid out at 640 scrolls the page to 628.
    page.current?.scrollTo({ y: nativeEvent.layout.y - 12, animated: true });
  }

  return (
    <SettingsPage
      ref={page}
      bar={
        needsSave || settings.error ? (
          <>
            <SettingsError text={settings.error} />
            {needsSave ? <SaveButton settings={settings} /> : null}
          </>
        ) : null
      }
    >
      <Identity settings={settings} />
      <InstructionsSection settings={settings} />
      <SettingsGroup label={t("Notifications")}>
        <SettingsSwitch
          label={t("When it finishes or needs input")}
          value={notify.value}
          onChange={notify.update}
        />
      </SettingsGroup>
      {isWhole ? (
        <>
          <BotContextCards context={context} />
          <View onLayout={scrollToAdvanced} style={styles.advanced}>
            <SettingsGroup>
              <SettingsRow
                title={t("Advanced")}
                chevron={advanced.isExpanded ? "down" : "right"}
                accessibilityState={{ expanded: advanced.isExpanded }}
                onPress={advanced.toggle}
              />
            </SettingsGroup>
            {advanced.isExpanded ? <AdvancedSection settings={settings} models={models} /> : null}
          </View>
        </>
      ) : (
        <SettingsLoading />
      )}
    </SettingsPage>
  );
}

/**
 * The look comes from the copy, so a changed avatar shows before it is saved. Name and title show
 * their `instant` values, which don't wait for Save.
 */
function Identity({ settings: { bot, copy, edit, instant } }: { settings: BotSettings }) {
  const { t } = useI18n();
  return (
    <View>
      <AvatarButton bot={bot} look={copy} onChange={edit} />
      <ProfileEditDialog
        large
        label={t("Name")}
        editLabel={t("Edit name")}
        value={instant.name.value}
        maxLength={BOT_NAME_MAX_LENGTH}
        onCommit={(name) => {
          // An empty name is dropped and the old one stays. The title below has no such check, as
          // a bot may go without a label.
          if (name !== "") instant.name.update(name);
        }}
      />
      <ProfileEditDialog
        label={t("Title")}
        editLabel={t("Edit label")}
        placeholder={t("Add a label")}
        value={instant.title.value}
        maxLength={BOT_TITLE_MAX_LENGTH}
        onCommit={instant.title.update}
      />
    </View>
  );
}

/**
 * The name isn't part of the copy, yet one that trims to nothing blocks this button as well.
 * `isBusy` keeps a second press from starting another save.
 */
function SaveButton({ settings }: { settings: BotSettings }) {
  const { t } = useI18n();
  return (
    <NativeActionButton
      label={settings.isSaving ? t("Saving…") : t("Save")}
      disabled={settings.isBusy || settings.instant.name.value.trim() === ""}
      onPress={() => void settings.save()}
    />
  );
}

const styles = StyleSheet.create({ advanced: { gap: 24 } });

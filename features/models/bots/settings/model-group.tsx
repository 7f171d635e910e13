/*
 * Lets a bot's model be chosen, and the thinking level if that model has any. Up to
 * `MODEL_SEARCH_THRESHOLD` choices fit a menu that reports to `onSelectModel`; with more, the row
 * opens the `/bot-model` route and passes it the current key. The component holds no state, so
 * what it shows follows from the key, the level and the loaded models.
 */
import { useI18n } from "#i18n/t.ts";
import { MODEL_SEARCH_THRESHOLD } from "#shared/models/choices.ts";
import { openInOwnSpace } from "#ui/frame/open-in-own-space.ts";
import type { Load } from "#ui/hooks/use-load.ts";
import { ChoiceRow } from "#ui/settings/menu-rows.tsx";
import { SettingsGroup } from "#ui/settings/settings-group.tsx";
import { SettingsRow } from "#ui/settings/settings-row.tsx";
import { chatModelPickerChoices } from "../../connections/picker/chat-model-picker-choices.ts";
import { thinkingLevelLabel } from "../../connections/thinking-level-label.ts";
import { type ModelData, thinkingLevelsOf } from "./bot-model.ts";
import type { BotSettings } from "./use-bot-settings.ts";
import type { WorkingCopy } from "./working-copy.ts";

interface ModelGroupProps {
  models: Pick<Load<ModelData>, "data" | "error">;
  botId: string;
  currentKey: string;
  thinkingLevel: WorkingCopy["thinkingLevel"];
  onSelectModel: BotSettings["selectModel"];
  onEdit: BotSettings["edit"];
}

export function ModelGroup(props: ModelGroupProps) {
  const { models, botId, currentKey, thinkingLevel, onSelectModel, onEdit } = props;
  const { t } = useI18n();
  // Without data the lists are empty and `me` is undefined, so the group can be drawn during the
  // load and after a failure, when its footer tells the error.
  const { me, catalog = [], credentials = [] } = models.data ?? {};
  const choices = chatModelPickerChoices(me, catalog, credentials, currentKey, t);
  // Follows the model that is selected in the form, so the levels change with it before anything
  // is saved.
  const levels = thinkingLevelsOf(currentKey, models.data);
  // Empty if the key is not among the choices.
  const chosen = choices.find(({ key }) => key === currentKey)?.label ?? "";

  // The copy may hold a level that the selected model lacks. With the levels "low" and "high" and
  // a copy of "medium", `find` gives undefined and the row shows Default, while the copy keeps
  // "medium" until another level is chosen.
  return (
    <SettingsGroup label={t("Model")} footer={models.error}>
      {choices.length > MODEL_SEARCH_THRESHOLD ? (
        <SettingsRow
          title={chosen}
          accessibilityLabel={t("Model")}
          accessibilityValue={{ text: chosen }}
          chevron
          onPress={() =>
            openInOwnSpace({ pathname: "/bot-model", params: { botId, value: currentKey } })
          }
        />
      ) : (
        <ChoiceRow
          label={t("Model")}
          showLabel={false}
          choices={choices}
          value={currentKey}
          onChange={onSelectModel}
        />
      )}
      {levels.length > 0 ? (
        <ChoiceRow<WorkingCopy["thinkingLevel"]>
          label={t("Thinking")}
          choices={[
            { key: "", label: t("Default") },
            ...levels.map((key) => ({ key, label: thinkingLevelLabel(key, t) })),
          ]}
          value={levels.find((level) => level === thinkingLevel) ?? ""}
          onChange={(level) => onEdit({ thinkingLevel: level })}
        />
      ) : null}
    </SettingsGroup>
  );
}

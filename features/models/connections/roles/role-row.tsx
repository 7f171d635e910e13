import { Text } from "react-native";
import type { ThinkingLevel } from "#contract/bots/bot.ts";
import { moveBackupChoice } from "#contract/models/backups.ts";
import type { ModelRoleChoice, ModelRoleUpdate, ModelRoleView } from "#contract/models/roles.ts";
import { useI18n } from "#i18n/t.ts";
import { isCompatibleProvider } from "#shared/models/connection-form.ts";
import { modelRoleListPatch } from "#shared/models/role-settings.ts";
import { MenuRow, type MenuRowAction, type MenuRowSubmenu } from "#ui/settings/menu-rows.tsx";
import type { SettingsRowProps } from "#ui/settings/settings-row.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { typeScale } from "#ui/theme/tokens.ts";
import { thinkingLevelLabel } from "../thinking-level-label.ts";
import { describeRoleChoice } from "./role-names.ts";
import { isPrimarySlot, roleList } from "./role-slots.ts";
import type { ModelRoleState } from "./use-model-role.ts";

/** The order in which the server tries the models. */
export function RowNumber({ number }: { number: number }) {
  const { mutedForeground } = useMobileTokens();
  return (
    <Text
      style={[typeScale.secondary, { minWidth: 16, textAlign: "center", color: mutedForeground }]}
    >
      {number}
    </Text>
  );
}

interface RoleRowProps extends Omit<SettingsRowProps, "title" | "role"> {
  state: ModelRoleState;
  settings: ModelRoleView;
  choice: ModelRoleChoice;
  index: number;
}

/** One model of a role. A tap replaces it; its menu moves, manages and removes it. */
export function RoleRow({ state, settings, choice, index, ...row }: RoleRowProps) {
  const { t } = useI18n();
  const { label, servedBy, connection, thinkingLevels } = describeRoleChoice(choice, state);
  const list = roleList(settings);
  const isMainPrimary = state.modelRole === "main" && isPrimarySlot(settings, index);
  const level = isMainPrimary ? choice.thinkingLevel : null;
  const thinking = (name: string) => t("Thinking: {level}", { level: name });

  const action = (title: string, act: () => void): MenuRowAction => ({
    title,
    attributes: { disabled: row.disabled ?? false },
    // A screen reader offers the action also while it is disabled.
    onPress: row.disabled ? () => {} : act,
  });
  const saving = (title: string, change: ModelRoleUpdate) =>
    action(title, () => void state.save(() => change));
  const moving = (title: string, by: number) =>
    saving(title, modelRoleListPatch(settings, moveBackupChoice(list, index, by)));

  function levelAction(thinkingLevel: ThinkingLevel | null): MenuRowSubmenu["subactions"][number] {
    const title = thinkingLevel ? thinkingLevelLabel(thinkingLevel, t) : t("Default");
    return {
      ...saving(title, { primary: { ...choice, thinkingLevel } }),
      spokenTitle: thinking(title),
      state: thinkingLevel === (level ?? null) ? "on" : "off",
    };
  }

  const thinks =
    isMainPrimary && !isCompatibleProvider(choice.provider) && thinkingLevels.length > 0;
  const others = list.filter((entry) => entry !== choice);
  const remove = saving(t("Remove"), modelRoleListPatch(settings, others));
  const actions = [
    thinks && { title: t("Thinking"), subactions: [null, ...thinkingLevels].map(levelAction) },
    index > 0 && moving(t("Move up"), -1),
    index < list.length - 1 && moving(t("Move down"), 1),
    connection !== undefined &&
      action(t("Manage {provider}", { provider: servedBy }), () => state.onManage(connection)),
    { ...remove, attributes: { ...remove.attributes, destructive: true } },
  ];

  return (
    <MenuRow
      {...row}
      title={label}
      detail={level ? `${servedBy}, ${thinking(thinkingLevelLabel(level, t))}` : servedBy}
      actions={actions.filter((each) => each !== false)}
      menuButtonLabel={t("Options for {name}", { name: label })}
    />
  );
}

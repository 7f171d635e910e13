import { StyleSheet, View } from "react-native";
import type { Routine } from "#contract/work/routines.ts";
import { useI18n } from "#i18n/t.ts";
import { contextMenu } from "#platform/input/context-menu.ts";
import { NativeSwitch } from "#ui/controls/switch.tsx";
import { SettingsGroup } from "#ui/settings/settings-group.tsx";
import { SettingsRow } from "#ui/settings/settings-row.tsx";
import { routineRowDetail, routineRowLabel } from "./routine-texts.ts";

interface RowProps {
  /** The device's. */
  timeZone: string | undefined;
  canDelete: boolean;
  onOpen: (routine: Routine) => void;
  onToggle: (routine: Routine, active: boolean) => void;
  onDelete: (routine: Routine) => void;
}

export function RoutineList({ routines, ...row }: RowProps & { routines: readonly Routine[] }) {
  return (
    <SettingsGroup>
      {routines.map((routine) => (
        <RoutineRow key={routine.id} routine={routine} {...row} />
      ))}
    </SettingsGroup>
  );
}

function RoutineRow(props: RowProps & { routine: Routine }) {
  const { routine, timeZone, canDelete, onOpen, onToggle, onDelete } = props;
  const language = useI18n();
  const { t } = language;
  const { name, active } = routine;
  const isEditable = routine.editable !== false;
  const isDeletable = canDelete && isEditable;
  const switchLabel = t("Active: {name}", { name });
  const askToDelete = () => {
    if (isDeletable) onDelete(routine);
  };
  return (
    // The switch stands beside the row's button: inside it, a click on the switch would open the row.
    <View style={styles.row}>
      <SettingsRow
        title={name}
        detail={routineRowDetail(routine, timeZone, language)}
        accessibilityLabel={routineRowLabel(routine, t)}
        accessibilityActions={[
          ...(isEditable ? [{ name: "toggle", label: switchLabel }] : []),
          ...(isDeletable ? [{ name: "delete", label: t("Delete {name}", { name }) }] : []),
        ]}
        onAccessibilityAction={({ nativeEvent }) => {
          if (nativeEvent.actionName === "delete") askToDelete();
          else onToggle(routine, !active);
        }}
        onPress={() => onOpen(routine)}
        onLongPress={askToDelete}
        {...contextMenu(askToDelete)}
        style={styles.button}
      />
      <View style={styles.switch}>
        <NativeSwitch
          accessibilityLabel={switchLabel}
          value={active}
          disabled={!isEditable}
          onValueChange={(value) => onToggle(routine, value)}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { justifyContent: "center" },
  button: { paddingEnd: 80 },
  switch: { position: "absolute", end: 16 },
});

/*
 * Lists routines as rows that open on a press and carry a switch for their active state. The rows
 * hold no state: each gesture ends in a callback of the caller, and the switch shows whatever
 * `active` the routine has on the next render. Whether a row offers the switch and deletion
 * depends on the routine as well as on the caller.
 */
import type { Routine } from "#contract/work/routines.ts";
import { useI18n } from "#i18n/t.ts";
import { contextMenu } from "#platform/input/context-menu.ts";
import { RowBesideSwitch } from "#ui/settings/row-beside-switch.tsx";
import { SettingsGroup } from "#ui/settings/settings-group.tsx";
import { routineRowDetail, routineRowLabel } from "./routine-texts.ts";

interface RowProps {
  /** The device's. */
  timeZone: string | undefined;
  /**
   * Necessary but not sufficient: a routine that isn't editable can't be deleted either.
   */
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
  const { t } = useI18n();
  const { name, active } = routine;
  // A missing flag counts as editable; an explicit false is what locks the row.
  const isEditable = routine.editable !== false;
  const isDeletable = canDelete && isEditable;
  const switchLabel = t("Active: {name}", { name });
  // Long press and context menu are wired up on each row, so the check has to sit here and not
  // just in the list of accessibility actions.
  const askToDelete = () => {
    if (isDeletable) onDelete(routine);
  };
  return (
    <RowBesideSwitch
      title={name}
      detail={routineRowDetail(routine, timeZone, t)}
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
      switchProps={{
        accessibilityLabel: switchLabel,
        value: active,
        disabled: !isEditable,
        onValueChange: (value) => onToggle(routine, value),
      }}
    />
  );
}

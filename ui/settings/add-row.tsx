import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { SettingsRow, type SettingsRowProps } from "#ui/settings/settings-row.tsx";

/** The last row of a list, which adds to it. */
export function AddRow(row: SettingsRowProps) {
  return <SettingsRow {...row} leading={<NativeSymbol android="add" size={16} />} />;
}

import { View } from "react-native";
import { NativeSymbol } from "../controls/symbol.tsx";
import { SettingsRow, type SettingsRowProps } from "./settings-row.tsx";

interface AddRowProps extends SettingsRowProps {
  /** Of the icons in the rows above. */
  iconWidth?: number;
}

/** The last row of a list, which adds to it. */
export function AddRow({ iconWidth, ...row }: AddRowProps) {
  const plus = (
    <View style={{ width: iconWidth, alignItems: "center" }}>
      <NativeSymbol android="add" size={16} />
    </View>
  );
  return <SettingsRow {...row} leading={plus} />;
}

import { StyleSheet, View } from "react-native";
import { NativeSwitch, type NativeSwitchProps } from "../controls/switch.tsx";
import { SettingsRow, type SettingsRowProps } from "./settings-row.tsx";

interface RowBesideSwitchProps extends Omit<SettingsRowProps, "style"> {
  switchProps: NativeSwitchProps;
}

/**
 * A row that can be pressed, with a switch at its end. The switch lies over the row's button and not
 * inside it: there a click on it would press the row too, and a screen reader couldn't reach it.
 */
export function RowBesideSwitch({ switchProps, ...row }: RowBesideSwitchProps) {
  return (
    <View>
      <SettingsRow {...row} style={styles.row} />
      <View pointerEvents="box-none" style={styles.switch}>
        <NativeSwitch {...switchProps} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { paddingEnd: 80 },
  switch: { position: "absolute", top: 0, bottom: 0, end: 16, justifyContent: "center" },
});

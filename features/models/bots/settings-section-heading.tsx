import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { SettingsLabel } from "#ui/settings/settings-group.tsx";

interface SettingsSectionHeadingProps {
  children: string;
  /** 44 points high. */
  button?: ReactNode;
}

/** A group's heading with room for a button at its end. */
export function SettingsSectionHeading({ children, button }: SettingsSectionHeadingProps) {
  return (
    <View pointerEvents="box-none" style={styles.row}>
      <SettingsLabel>{children}</SettingsLabel>
      {button}
    </View>
  );
}

const styles = StyleSheet.create({
  // The margins take back the button's height, so that the heading stands where the others do. The
  // button lies over the card below, which would else take its lowest presses.
  row: {
    zIndex: 1,
    minHeight: 44,
    marginVertical: -13,
    paddingEnd: 4,
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "space-between",
  },
});

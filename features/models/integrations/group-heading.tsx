import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { SettingsLabel } from "#ui/settings/settings-group.tsx";

/** A group's heading that may end in a button. */
export function GroupHeading({ title, children }: { title: string; children?: ReactNode }) {
  return (
    <View style={styles.heading}>
      <SettingsLabel>{title}</SettingsLabel>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  heading: {
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "space-between",
    gap: 12,
    paddingEnd: 12,
  },
});

import { Children, isValidElement, type ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { createSettingsStyles } from "#ui/settings/settings-styles.ts";
import { useThemedStyles } from "#ui/theme/appearance.ts";

/** A card of rows, in two columns where it is wide enough. */
export function TileGrid({ children }: { children: ReactNode }) {
  const { card, separator } = useThemedStyles(createSettingsStyles);
  const tiles = Children.toArray(children).filter((child) => isValidElement(child));
  if (tiles.length === 0) return null;
  return (
    <View style={card}>
      <View style={styles.grid}>
        {tiles.map((tile) => (
          <View key={tile.key} style={styles.cell}>
            <View style={separator} />
            {tile}
          </View>
        ))}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  // The card cuts off the separators of the first line.
  grid: { flexDirection: "row", flexWrap: "wrap", marginTop: -1 },
  // Not by the window's width, of which the inbox may take half. A page has no room for three.
  cell: { flexBasis: 240, flexGrow: 1, flexShrink: 1, minWidth: 0 },
});

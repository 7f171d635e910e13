import { Children, isValidElement, type ReactNode } from "react";
import { StyleSheet, useWindowDimensions, View } from "react-native";
import { createSettingsStyles } from "#ui/settings/settings-styles.ts";
import { useThemedStyles } from "#ui/theme/appearance.ts";

const TWO_COLUMNS_FROM = 480;

/** A card of rows, in two columns where the window is wide enough. */
export function TileGrid({ children }: { children: ReactNode }) {
  const { card, separator } = useThemedStyles(createSettingsStyles);
  const cell = useWindowDimensions().width >= TWO_COLUMNS_FROM ? styles.half : styles.whole;
  const tiles = Children.toArray(children).filter((child) => isValidElement(child));
  if (tiles.length === 0) return null;
  return (
    <View style={card}>
      <View style={styles.grid}>
        {tiles.map((tile) => (
          <View key={tile.key} style={cell}>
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
  whole: { width: "100%" },
  half: { width: "50%" },
});

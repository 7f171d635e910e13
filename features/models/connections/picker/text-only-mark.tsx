import { StyleSheet, View } from "react-native";
import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";

const SIZE = 15;

/** A picture crossed out, for a model that can't read images. The icon font has no such glyph. */
export function TextOnlyMark() {
  const { mutedForeground } = useMobileTokens();
  return (
    <View aria-hidden style={styles.mark}>
      <NativeSymbol android="image-outline" size={SIZE} color={mutedForeground} />
      <View style={[styles.stroke, { backgroundColor: mutedForeground }]} />
    </View>
  );
}

const styles = StyleSheet.create({
  mark: { width: SIZE, height: SIZE, alignItems: "center", justifyContent: "center" },
  stroke: { position: "absolute", width: 20, height: 1.5, transform: [{ rotate: "45deg" }] },
});

import {
  Children,
  isValidElement,
  type ReactElement,
  type ReactNode,
  startTransition,
  useEffect,
  useState,
} from "react";
import { StyleSheet, View } from "react-native";
import { selfContained } from "#platform/lists/self-contained.ts";
import { keepIds } from "#ui/hooks/keep.ts";
import { createSettingsStyles } from "#ui/settings/settings-styles.ts";
import { useThemedStyles } from "#ui/theme/appearance.ts";

const NEW_TILES_IN_A_FRAME = 6;

/** A card of rows, in two columns where it is wide enough. */
export function TileGrid({ children }: { children: ReactNode }) {
  const { card, separator } = useThemedStyles(createSettingsStyles);
  const tiles = useFewAtATime(Children.toArray(children).filter((child) => isValidElement(child)));
  if (tiles.length === 0) return null;
  return (
    <View style={card}>
      <View style={styles.grid}>
        {tiles.map((tile) => (
          <View key={tile.key} style={[styles.cell, selfContained]}>
            <View style={separator} />
            {tile}
          </View>
        ))}
      </View>
    </View>
  );
}

/** Mounting a whole page of tiles in one frame would make a slow device stall between two keys. */
function useFewAtATime(tiles: ReactElement[]) {
  const [mounted, setMounted] = useState(() => new Set<string>());
  const firstWaiting = tiles.filter(({ key }) => !mounted.has(key ?? ""))[NEW_TILES_IN_A_FRAME];
  const shown = firstWaiting ? tiles.slice(0, tiles.indexOf(firstWaiting)) : tiles;
  useEffect(() => {
    const keys = new Set(shown.map(({ key }) => key ?? ""));
    const frame = requestAnimationFrame(() =>
      startTransition(() => setMounted((last) => keepIds(last, keys))),
    );
    return () => cancelAnimationFrame(frame);
  }, [shown]);
  return shown;
}

const styles = StyleSheet.create({
  // The card cuts off the separators of the first line.
  grid: { flexDirection: "row", flexWrap: "wrap", marginTop: -1 },
  // Not by the window's width, of which the inbox may take half. A page has no room for three.
  cell: { flexBasis: 240, flexGrow: 1, flexShrink: 1, minWidth: 0 },
});

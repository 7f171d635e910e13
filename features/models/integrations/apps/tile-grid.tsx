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
import { useMobileTokens, useThemedStyles } from "#ui/theme/appearance.ts";
import { ROW_ICON_SIZE } from "../list-row.tsx";

const NEW_TILES_IN_A_FRAME = 6;

/** A card of rows, in two columns where it is wide enough. */
export function TileGrid({ children }: { children: ReactNode }) {
  const { card, separator } = useThemedStyles(createSettingsStyles);
  const tiles = Children.toArray(children).filter((child) => isValidElement(child));
  const mounted = useFewAtATime(tiles);
  // At first the others keep their places free. Later that would only slow down the typing.
  const [isFilled, setFilled] = useState(false);
  if (!isFilled && mounted === tiles.length) setFilled(true);
  if (tiles.length === 0) return null;
  return (
    <View style={card}>
      <View style={styles.grid}>
        {tiles.slice(0, isFilled ? mounted : undefined).map((tile, index) => (
          <View key={tile.key} style={[styles.cell, selfContained]}>
            <View style={separator} />
            {index < mounted ? tile : <PlaceholderTile />}
          </View>
        ))}
      </View>
    </View>
  );
}

/** In the place of a tile that is to come. */
export function PlaceholderTile() {
  const { accent: backgroundColor } = useMobileTokens();
  return (
    <View style={styles.placeholder}>
      <View style={[styles.logo, { backgroundColor }]} />
      <View style={[styles.title, { backgroundColor }]} />
      <View style={[styles.pill, { backgroundColor }]} />
    </View>
  );
}

/**
 * How many of the tiles to mount now. A whole page of them in one frame would make a slow device
 * stall between two keys.
 */
function useFewAtATime(tiles: ReactElement[]): number {
  const [mounted, setMounted] = useState(() => new Set<string>());
  const firstWaiting = tiles.filter(({ key }) => !mounted.has(key ?? ""))[NEW_TILES_IN_A_FRAME];
  const count = firstWaiting ? tiles.indexOf(firstWaiting) : tiles.length;
  useEffect(() => {
    const keys = new Set(tiles.slice(0, count).map(({ key }) => key ?? ""));
    const frame = requestAnimationFrame(() =>
      startTransition(() => setMounted((last) => keepIds(last, keys))),
    );
    return () => cancelAnimationFrame(frame);
  }, [tiles, count]);
  return count;
}

const styles = StyleSheet.create({
  // The card cuts off the separators of the first line.
  grid: { flexDirection: "row", flexWrap: "wrap", marginTop: -1 },
  // Not by the window's width, of which the inbox may take half. A page has no room for three.
  cell: { flexBasis: 240, flexGrow: 1, flexShrink: 1, minWidth: 0 },
  // As high as a row of one line, so that what follows the card stays in its place.
  placeholder: {
    flexDirection: "row",
    alignItems: "center",
    gap: 12,
    padding: 12,
    paddingStart: 16,
  },
  logo: { width: ROW_ICON_SIZE, height: ROW_ICON_SIZE, borderRadius: 10 },
  title: { width: "35%", height: 12, borderRadius: 6 },
  pill: { width: 60, height: 32, borderRadius: 16, marginStart: "auto" },
});

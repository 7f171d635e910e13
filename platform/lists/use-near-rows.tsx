import { type ReactElement, useState } from "react";
import { View } from "react-native";
import { guessedHeight, type PlacedRow, rowsToBringBack, rowsToPutAway } from "./far-rows.ts";
import type { ListScrollEvent } from "./live-list.tsx";

/** A row tells how much of the page it takes, with its margins. */
export type OnRowHeight = (id: string, height: number) => void;

export interface PageRows<Item extends { id: string }> {
  /** Oldest first. */
  items: readonly Item[];
  /** One element, with the item's id as its key. */
  renderRow: (item: Item, index: number, onHeight: OnRowHeight) => ReactElement;
}

/**
 * The rows of a history page. One that is far from the view leaves an empty space of its height, so
 * that nothing moves and every row keeps its index.
 */
export function useNearRows<Item extends { id: string }>({ items, renderRow }: PageRows<Item>) {
  const [{ heights, onHeight }] = useState(createHeights);
  /** The heights of the rows that are away. */
  const [away, setAway] = useState<ReadonlyMap<string, number>>(new Map());

  function followScroll({ nativeEvent }: ListScrollEvent) {
    const { contentOffset, contentSize, layoutMeasurement } = nativeEvent;
    const view = layoutMeasurement.height;
    if (view === 0) return;
    const placed: PlacedRow[] = [];
    let end = 0;
    for (const { id: key } of items) {
      const height = heights.get(key) ?? guessedHeight;
      placed.push({ key, top: end - contentOffset.y, height, isAway: away.has(key) });
      end += height;
    }
    // Rows that have just come in above are not measured yet, and then all places are wrong.
    const isMeasured = Math.abs(contentSize.height - end) < view;
    const leaving = isMeasured ? rowsToPutAway(placed, view) : [];
    const returning = rowsToBringBack(placed, view);
    if (leaving.length + returning.length === 0) return;
    setAway((last) => {
      const next = new Map(last);
      for (const { key, height } of leaving) next.set(key, height);
      for (const { key } of returning) next.delete(key);
      return next;
    });
  }

  const rows = items.map((item, index) =>
    away.has(item.id) ? (
      <View key={item.id} collapsable={false} style={{ height: away.get(item.id) }} />
    ) : (
      renderRow(item, index, onHeight)
    ),
  );
  return { rows, followScroll };
}

function createHeights() {
  const heights = new Map<string, number>();
  const onHeight: OnRowHeight = (id, height) => void heights.set(id, height);
  return { heights, onHeight };
}

export const PINNED_COLUMNS = 3;
export const PINNED_LIFT_DELAY_MS = 300;

const LONG_PRESS_DISTANCE = 12;

export interface PinnedDrag {
  /** Of the tile that is dragged. */
  index: number;
  translationX: number;
  translationY: number;
  tileWidth: number;
  tileHeight: number;
  /** So many tiles, from the first on, can be moved. */
  count: number;
  rtl: boolean;
}

/** The place below the middle of a dragged tile. */
export function pinnedDropIndex(drag: PinnedDrag): number {
  const { index, translationX, translationY, tileWidth, tileHeight, count, rtl } = drag;
  if (tileWidth <= 0 || tileHeight <= 0 || count <= 0) return index;
  const shift = rtl ? -translationX : translationX;
  const x = ((index % PINNED_COLUMNS) + 0.5) * tileWidth + shift;
  const y = (Math.floor(index / PINNED_COLUMNS) + 0.5) * tileHeight + translationY;
  const column = Math.min(PINNED_COLUMNS - 1, Math.max(0, Math.floor(x / tileWidth)));
  const row = Math.max(0, Math.floor(y / tileHeight));
  return Math.min(row * PINNED_COLUMNS + column, count - 1);
}

/** Whoever only holds a tile wants its menu. */
export const isPinnedLongPress = (translationX: number, translationY: number): boolean =>
  Math.hypot(translationX, translationY) < LONG_PRESS_DISTANCE;

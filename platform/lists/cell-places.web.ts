import type { CellPlaces } from "./cell-places.ts";

export type * from "./cell-places.ts";

export function createCellPlaces(): CellPlaces {
  const cells = new Map<string, HTMLElement>();
  return {
    keep(key, view) {
      if (view instanceof HTMLElement) cells.set(key, view);
      else cells.delete(key);
    },
    read: () =>
      [...cells]
        .filter(([, cell]) => cell.offsetHeight > 0) // a covered screen has no size
        .map(([key, cell]) => [key, { y: cell.offsetTop, height: cell.offsetHeight }]),
  };
}

export const onUserScroll = (listener: () => void): object => ({
  onWheel: listener,
  onPointerDown: listener,
  onKeyDown: listener,
});

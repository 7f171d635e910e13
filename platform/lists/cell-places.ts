export interface CellPlaces {
  /** For the ref of a cell. */
  keep: (key: string, view: unknown) => void;
  /** Where the rendered cells stand now. */
  read: () => [key: string, place: { y: number; height: number }][];
}

/** A browser tells a list's cell of a new size only. On a phone it hears of every move by itself. */
export const createCellPlaces = (): CellPlaces => ({ keep: () => {}, read: () => [] });

/** Goes onto a list that has to know when the user begins to scroll it. */
export const onUserScroll = (listener: () => void): object => ({ onScrollBeginDrag: listener });

/** The rows that are put away, by their keys, with their heights. */
export type FarRows = ReadonlyMap<string, number>;

/** One element of the list: a row, or the empty space of neighbours that are put away. */
export type Stretch<Item> =
  | { key: string; item: Item }
  | { key: string; away: { key: string; height: number }[]; height: number };

export interface PlacedRow {
  key: string;
  /** From the top of the view. */
  top: number;
  height: number;
  isAway: boolean;
}

/** Rows are drawn up to so many screenfuls from the view. */
export const ahead = 4;
/** Further than `ahead`, so that a reader who turns round finds the rows still there. */
const outOfReach = 6;
/** To take a row out of the page costs time, too. */
const awayAtOnce = 4;

/** In pixels, for a row that has never been laid out. */
export const guessedHeight = 120;

/** Oldest first, as the items have to be. */
export function stretchesOf<Item>(
  items: readonly Item[],
  keyOf: (item: Item) => string,
  far: FarRows,
): Stretch<Item>[] {
  const stretches: Stretch<Item>[] = [];
  for (const item of items) {
    const key = keyOf(item);
    const height = far.get(key);
    const last = stretches.at(-1);
    if (height === undefined) {
      stretches.push({ key, item });
    } else if (last && "away" in last) {
      last.away.push({ key, height });
      last.height += height;
    } else {
      stretches.push({ key, away: [{ key, height }], height });
    }
  }
  return stretches;
}

/** In screenfuls; 0 for a row in view. */
export const distanceOf = (
  { top, height }: Pick<PlacedRow, "top" | "height">,
  view: number,
): number => Math.max(0, -(top + height), top - view) / view;

/** All that are missing in the view, else the nearest one within reach. */
export function rowsToBringBack(rows: readonly PlacedRow[], view: number): PlacedRow[] {
  const missing = rows
    .filter((row) => row.isAway && distanceOf(row, view) < ahead)
    .toSorted((one, other) => distanceOf(one, view) - distanceOf(other, view));
  return missing.filter((row, index) => index === 0 || distanceOf(row, view) === 0);
}

export const rowsToPutAway = (rows: readonly PlacedRow[], view: number): PlacedRow[] =>
  rows.filter((row) => !row.isAway && distanceOf(row, view) > outOfReach).slice(0, awayAtOnce);

/** These rows begin as empty space, and are rendered when the reader comes near them. */
export const withRowsAway = (far: FarRows, keys: readonly string[]): FarRows =>
  new Map([...keys.map((key) => [key, guessedHeight] as const), ...far]);

const rowsOf = (stretch: Stretch<unknown>): { key: string }[] =>
  "away" in stretch ? stretch.away : [stretch];

/** With the moved rows on the other side, and without those that the list no longer has. */
export function afterMoving(
  far: FarRows,
  moved: readonly PlacedRow[],
  stretches: readonly Stretch<unknown>[],
): FarRows {
  const listed = new Set(stretches.flatMap(rowsOf).map(({ key }) => key));
  const next = new Map([...far].filter(([key]) => listed.has(key)));
  for (const { key, height, isAway } of moved) {
    if (isAway) next.delete(key);
    else next.set(key, height);
  }
  return next;
}

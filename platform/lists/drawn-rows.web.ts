/** How much of a list is drawn: its newest rows, down to a certain one and a few beyond it. */
export interface DrawnRows {
  /** What that row is known by. */
  oldest?: string | undefined;
  /** Where it stood last. */
  index: number;
}

type Keys<Item> = (item: Item) => string;

/** A screenful as a rule, so that a thread opens at once. Where it isn't, the next frame adds to it. */
export const atFirst = 8;

/**
 * When older rows come to a reader who has reached the top, these are there at once. What stood above
 * the rows goes at the same moment: without anything in its place, the view would drop.
 */
const beyond = 3;

export const firstRows: DrawnRows = { index: -1 };

/** Rows that came in at the newest end push none out at the other. */
export function drawnCount<Item>(
  items: readonly Item[],
  keyOf: Keys<Item>,
  { oldest, index }: DrawnRows,
): number {
  const item = items[index];
  const isThere = item !== undefined && keyOf(item) === oldest;
  const at = isThere ? index : items.findIndex((each) => keyOf(each) === oldest);
  return Math.max(atFirst, (at < 0 ? index : at) + 1 + beyond);
}

/** As many rows as asked for, or all. The same object when nothing changes. */
export function drawRows<Item>(
  items: readonly Item[],
  keyOf: Keys<Item>,
  last: DrawnRows,
  count: number,
): DrawnRows {
  const index = Math.min(items.length, count - beyond) - 1;
  const item = items[index];
  const oldest = item === undefined ? undefined : keyOf(item);
  return index === last.index && oldest === last.oldest ? last : { oldest, index };
}

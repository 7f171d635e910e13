/** Maps a list, which stays the same list as long as none of its items changes. */
export function mapChanged<Item>(list: Item[], change: (item: Item) => Item): Item[] {
  let changed: Item[] | undefined;
  list.forEach((item, index) => {
    const next = change(item);
    if (next === item) return;
    changed ??= list.slice();
    changed[index] = next;
  });
  return changed ?? list;
}

/** Filters a list, which stays the same list as long as nothing is left out. */
export function filterChanged<Item>(list: Item[], keep: (item: Item) => boolean): Item[] {
  const kept = list.filter(keep);
  return kept.length === list.length ? list : kept;
}

/** The same record as long as no field gets another value. */
export function withChanges<Fields extends object>(record: Fields, changes: Partial<Fields>) {
  for (const field in changes) {
    if (record[field] !== changes[field]) return { ...record, ...changes };
  }
  return record;
}

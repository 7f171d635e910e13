import { useState } from "react";

/**
 * The last value, as far as the new one says the same. A thread is worked out anew with every piece
 * of a growing reply, and only the rows for which something changed are to be drawn again.
 */
export function useKept<Value>(next: Value, keep: (last: Value, next: Value) => Value): Value {
  const [keepLast] = useState(() => keeper(next, keep));
  return keepLast(next);
}

const keeper =
  <Value>(last: Value, keep: (last: Value, next: Value) => Value) =>
  (next: Value) =>
    (last = keep(last, next));

export const isSameList = (one: readonly unknown[], other: readonly unknown[]): boolean =>
  one.length === other.length && one.every((item, index) => item === other[index]);

/** Compares what two records hold, not what that holds in turn. */
export function isSameRecord(one: object, other: object): boolean {
  const fields = new Map(Object.entries(one));
  const others = Object.entries(other);
  return (
    fields.size === others.length &&
    others.every(([name, value]) => fields.has(name) && fields.get(name) === value)
  );
}

export function keepIds(last: Set<string>, next: Set<string>) {
  return last.size === next.size && [...next].every((id) => last.has(id)) ? last : next;
}

export function keepRecord<Fields extends object | undefined>(last: Fields, next: Fields): Fields {
  return last && next && isSameRecord(last, next) ? last : next;
}

/** Of what a server sends, which is new each time. */
export function keepRecords<List extends readonly object[] | undefined>(last: List, next: List) {
  const isSame =
    last?.length === next?.length &&
    next?.every((record, index) => isSameRecord(record, last?.[index] ?? {}));
  return isSame ? last : next;
}

/** Keeps single entries too, where the map as a whole has changed. */
export const keepEntries =
  <Value>(isSame: (one: Value, other: Value) => boolean) =>
  (last: ReadonlyMap<string, Value>, next: ReadonlyMap<string, Value>) => {
    if (last === next) return last;
    const kept = new Map<string, Value>();
    let isUnchanged = last.size === next.size;
    for (const [id, value] of next) {
      const before = last.get(id);
      const isKept = before !== undefined && isSame(before, value);
      kept.set(id, isKept ? before : value);
      isUnchanged &&= isKept;
    }
    return isUnchanged ? last : kept;
  };

import type { LoadedThread } from "#shared/thread/loaded-thread.ts";

function isSameField(one: unknown, other: unknown): boolean {
  if (one === other) return true;
  return JSON.stringify(one) === JSON.stringify(other);
}

/** By identity, since whoever commits a fetched thread has kept the messages that say the same. */
function isSameList(one: readonly unknown[], other: readonly unknown[]): boolean {
  return (
    one === other || (one.length === other.length && one.every((item, at) => item === other[at]))
  );
}

/** Most events only move the cursor, and most refreshes bring nothing new: both draw nothing. */
export function reconcileVisibleThreadSnapshot(
  previous: LoadedThread | null,
  next: LoadedThread | null,
): LoadedThread | null {
  if (!previous || !next || previous === next) return next;
  const { cursor: _before, messages: before, ...fieldsBefore } = previous;
  const { cursor: _after, messages: after, ...fieldsAfter } = next;
  const known: Record<string, unknown> = fieldsBefore;
  const isSame =
    isSameList(before, after) &&
    Object.keys(fieldsBefore).length === Object.keys(fieldsAfter).length &&
    Object.entries(fieldsAfter).every(([field, value]) => isSameField(known[field], value));
  return isSame ? previous : next;
}

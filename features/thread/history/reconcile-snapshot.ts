import type { LoadedThread } from "#shared/thread/loaded-thread.ts";

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === "object" && value !== null;

/** What has kept its identity isn't looked into, so a streamed piece costs one walk along the list. */
function isSameValue(one: unknown, other: unknown): boolean {
  if (one === other) return true;
  if (Array.isArray(one) || Array.isArray(other)) {
    if (!Array.isArray(one) || !Array.isArray(other) || one.length !== other.length) return false;
    return one.every((item, at) => isSameValue(item, other[at]));
  }
  if (!isRecord(one) || !isRecord(other)) return false;
  const fields = Object.keys(one);
  return (
    fields.length === Object.keys(other).length &&
    fields.every((field) => isSameValue(one[field], other[field]))
  );
}

/** Most events only move the cursor, and most refreshes bring nothing new: both draw nothing. */
export function reconcileVisibleThreadSnapshot(
  previous: LoadedThread | null,
  next: LoadedThread | null,
): LoadedThread | null {
  if (!previous || !next || previous === next) return next;
  const { cursor: _before, ...before } = previous;
  const { cursor: _after, ...after } = next;
  return isSameValue(before, after) ? previous : next;
}

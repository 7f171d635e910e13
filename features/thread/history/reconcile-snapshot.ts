import { isSameData } from "#shared/state/same-data.ts";
import type { LoadedThread } from "#shared/thread/loaded-thread.ts";

/** Most events only move the cursor, and most refreshes bring nothing new: both draw nothing. */
export function reconcileVisibleThreadSnapshot(
  previous: LoadedThread | null,
  next: LoadedThread | null,
): LoadedThread | null {
  if (!previous || !next || previous === next) return next;
  const { cursor: _before, ...before } = previous;
  const { cursor: _after, ...after } = next;
  return isSameData(before, after) ? previous : next;
}

/*
 * Prepares the run history of a routine for display: which page to ask for, how fetched pages
 * become one list, and how times and durations are written. Merging keeps the order in which pages
 * and runs are passed in and doesn't sort, so callers have to pass them in display order.
 */
import {
  ROUTINE_HISTORY_FIRST_PAGE_SIZE,
  ROUTINE_HISTORY_PAGE_SIZE,
} from "#contract/work/routine-limits.ts";
import type { RoutineRun, RoutineRunCursor } from "#contract/work/routines.ts";
import { formatDate } from "./format-date.ts";

export interface RoutineHistoryRequest {
  routineId: string;
  before?: RoutineRunCursor;
  limit: number;
}

/** Without a cursor it is the short first page. */
export function routineHistoryPage(
  routineId: string,
  before?: RoutineRunCursor | null,
): RoutineHistoryRequest {
  return before
    ? { routineId, before, limit: ROUTINE_HISTORY_PAGE_SIZE }
    : { routineId, limit: ROUTINE_HISTORY_FIRST_PAGE_SIZE };
}

/** Pages overlap when they are read again while new runs arrive. */
export function mergeRoutineRunPages<Run extends Pick<RoutineRun, "id">>(
  pages: readonly { runs: readonly Run[] }[],
): Run[] {
  // A Map keeps the order of insertion, so pages 3, 2 and 2, 1 become 3, 2, 1.
  const runs = new Map<string, Run>();
  for (const run of pages.flatMap((page) => page.runs)) {
    // The copy on the earlier page wins, in place and in content.
    if (!runs.has(run.id)) runs.set(run.id, run);
  }
  return [...runs.values()];
}

type RunTimes = Pick<RoutineRun, "createdAt"> & { startedAt?: string | null };

export function routineRunAt(run: RunTimes): string {
  return run.startedAt ?? run.createdAt;
}

/**
 * The year is added only when it differs from that of `now`, both taken in local time.
 */
export function formatRoutineRunAt(run: RunTimes, locale: string, now: Date = new Date()): string {
  const at = new Date(routineRunAt(run));
  return formatDate(at, locale, {
    month: "short",
    day: "numeric",
    ...(at.getFullYear() !== now.getFullYear() && { year: "numeric" }),
    hour: "numeric",
    minute: "2-digit",
  });
}

export function formatCompactDuration(duration: number | null | undefined): string | null {
  // Missing, negative and infinite durations have no text.
  if (duration == null || !Number.isFinite(duration) || duration < 0) return null;
  if (duration < 1000) return `${Math.round(duration)}ms`;
  // Rounds to tenths: 1500 gives "1.5s", and 1000 gives "1s" without a zero.
  if (duration < 10_000) return `${Math.round(duration / 100) / 10}s`;
  // Rounding comes before the split into minutes, so 119,600 ms becomes "2m 00s" and not "1m 60s".
  const seconds = Math.round(duration / 1000);
  if (duration < 60_000) return `${seconds}s`;
  // There are no hours: 3,600,000 ms is "60m 00s".
  return `${Math.floor(seconds / 60)}m ${String(seconds % 60).padStart(2, "0")}s`;
}

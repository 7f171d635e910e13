/** The run's error stands at the newest end: a window that doesn't reach it shows none. */
export function liveEndRunError<Failure>(
  error: Failure,
  pinnedNewerCursor: number | null,
): Failure | null {
  return pinnedNewerCursor === null ? error : null;
}

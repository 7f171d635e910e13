import type { ThreadHistory } from "./types.ts";

/** Back to the newest messages. What is shown changes with the next commit. */
export function closeThreadWindow(history: ThreadHistory): void {
  history.pinnedAroundRef.current = null;
  history.joinPinnedAfterLayout.current = null;
  history.expandedHistoryThread.current = null;
  history.jumpAnchor.current.release();
}

import { leaveThreadWindow } from "#shared/thread/thread-window.ts";
import { closeThreadWindow } from "./close-window.ts";
import type { ThreadSync } from "./sync-context.ts";

/** Leaves the window of older messages and returns to the newest end. */
export function showLatestThread({ latest }: ThreadSync): void {
  const { history, scroll } = latest.current;
  const { newerCursor = null } = history.pinnedAroundRef.current ?? {};
  closeThreadWindow(history);
  const behavior = scroll.behavior.current;
  behavior.jumpToLatest();
  scroll.setState(behavior.state());
  const thread = history.snapRef.current;
  history.commitSnap(thread && leaveThreadWindow(thread, newerCursor));
}

import { leaveThreadWindow } from "#shared/thread/thread-window.ts";
import { closeThreadWindow } from "./close-window.ts";
import { isWindowOpen } from "./reading-place.ts";
import { refreshThread } from "./refresh-thread.ts";
import type { ScrollCommand } from "./scrolled-list.ts";
import type { ThreadSync } from "./sync-context.ts";

/** The one way to the newest end. A jump that is still loading is dropped: it would lead away again. */
export function showLatestThread(sync: ThreadSync, command?: ScrollCommand): void {
  const { history, scroll, botId, groupId, messageId, forgetMessage } = sync.latest();
  history.jumpGeneration.current += 1;
  if (messageId) forgetMessage();
  const thread = history.snapRef.current;
  const isElsewhere = isWindowOpen(history);
  if (isElsewhere) {
    const { newerCursor = null } = history.pinnedAroundRef.current ?? {};
    closeThreadWindow(history);
    history.commitSnap(thread && leaveThreadWindow(thread, newerCursor));
  }
  scroll.follow(command ?? scroll.behavior.current.jumpToLatest());
  // While the window was open, no refresh may have reached the messages below it.
  if (isElsewhere || !thread) refreshThread(sync, { botId, groupId }).catch(() => {});
}

/*
 * Extends the window around a jumped-to message downwards, page by page, until its newerCursor is
 * null. loadNewerNearEnd decides from the scroll metrics whether to ask, loadNewerMessages fetches
 * one page, and extendWindow commits it and moves the cursor. A page without anything to show
 * leads straight back to loadNewerNearEnd, since no change of height would do so. Two flags in the
 * history keep requests from overlapping and from repeating after a failure.
 */
import { rpc } from "#client/api/rpc.ts";
import { errorText } from "#client/errors/error-text.ts";
import type { ThreadMessagePage } from "#contract/messages/message.ts";
import { t } from "#i18n/t.ts";
import type { LoadedThread } from "#shared/thread/loaded-thread.ts";
import { keepMessageIdentity } from "#shared/thread/message-identity.ts";
import { chatAddress } from "#shared/thread/thread-target.ts";
import {
  appendNewerThreadPage,
  forwardProbeAfterPage,
  threadWindowMessages,
} from "#shared/thread/thread-window.ts";
import type { PinnedThreadWindow, ThreadHistory } from "../history/types.ts";
import type { ThreadPaging } from "./paging-context.ts";

/** Loads what comes next below the open window, as long as something is missing there. */
async function loadNewerMessages(paging: ThreadPaging): Promise<void> {
  const { latest, showLoading } = paging;
  const { history } = latest();
  const { loadingNewerContent, newerLoadFailed, pinnedAroundRef, historyEpoch } = history;
  const window = pinnedAroundRef.current;
  const chat = chatAddress(latest());
  if (!chat || !window || window.newerCursor === null) return;
  if (loadingNewerContent.current || newerLoadFailed.current) return;

  loadingNewerContent.current = true;
  showLoading({ loadingNewer: true });
  const epoch = historyEpoch.current;
  // The answer counts only while the epoch and the window object are the same as at the start.
  // extendWindow puts a new object in place, so comparing identity is enough.
  const isOpen = () => historyEpoch.current === epoch && pinnedAroundRef.current === window;
  // With newerCursor at 40 and no probe carried over, the page is asked for around 41.
  const probe = window.probeSeq ?? window.newerCursor + 1;
  // Stays true when the request fails or comes too late, so neither case asks again at once.
  let hasGrown = true;
  try {
    const page = await rpc("threads/messages", { ...chat, around: { seq: probe } });
    const thread = history.snapRef.current;
    if (isOpen()) latest().setError("");
    if (thread && isOpen()) hasGrown = extendWindow(history, thread, window, probe, page);
  } catch (error) {
    if (isOpen()) {
      newerLoadFailed.current = true;
      latest().setError(errorText(error, t("Could not open message")));
    }
  } finally {
    loadingNewerContent.current = false;
    showLoading({ loadingNewer: false });
  }
  // Otherwise the new rows change the height of the page, which leads here again.
  if (!hasGrown) loadNewerNearEnd(paging);
}

/** Whether the page brought messages to show. */
function extendWindow(
  history: ThreadHistory,
  thread: LoadedThread,
  window: PinnedThreadWindow,
  probe: number,
  page: ThreadMessagePage,
): boolean {
  const { newerCursor, coveredThroughSeq: carriedCoverage } = window;
  if (newerCursor === null) return false;
  const reportedCoverage = page.coveredThroughSeq;
  // Coverage doesn't fall back: carried 50 and reported 45 give 50, and with nothing carried the
  // reported 45 stands.
  const coverage =
    reportedCoverage === undefined
      ? undefined
      : Math.max(carriedCoverage ?? reportedCoverage, reportedCoverage);
  const grown = appendNewerThreadPage(thread, newerCursor, page, coverage);
  const nextCursor = grown.newerCursor;
  const next = forwardProbeAfterPage({
    probe,
    newerCursor,
    nextCursor,
    reportedCoverage,
    carriedCoverage,
  });
  if (next.stalled) history.newerLoadFailed.current = true; // until the reader drags again
  history.pinnedAroundRef.current = {
    ...window,
    newerCursor: nextCursor,
    coveredThroughSeq: next.coverage,
    probeSeq: next.probe,
  };
  if (nextCursor === null) {
    // The height before the new rows are laid out. The list events wait for a different one before
    // they hand over to the live list, so this has to be noted ahead of the commit.
    history.joinPinnedAfterLayout.current = history.pinnedScrollMetrics.current.content;
  }
  history.commitSnap(keepMessageIdentity(grown.snapshot, thread));
  // Each list is cut at its own cursor, so the lengths compare what was shown with what is shown
  // now.
  const before = threadWindowMessages(thread.messages, newerCursor);
  return threadWindowMessages(grown.snapshot.messages, nextCursor).length !== before.length;
}

/** Where the message stands among the rows of the open window that was jumped to; -1 for nowhere. */
export function jumpTargetRow({ latest }: ThreadPaging): { messageId: string; index: number } {
  const { history, visibleMessages } = latest();
  const window = history.pinnedAroundRef.current;
  const messageId = window?.messageId ?? "";
  const rows = threadWindowMessages(visibleMessages, window?.newerCursor ?? null);
  return { messageId, index: rows.findIndex(({ id }) => id === messageId) };
}

/** Asks for the next newer page when less than a screenful is left below the view. */
export function loadNewerNearEnd(paging: ThreadPaging): void {
  const { history, anchor } = paging.latest();
  const { jumpAnchor, pinnedScrollMetrics } = history;
  if (jumpAnchor.current.holds()) {
    const isInWindow = jumpTargetRow(paging).index >= 0;
    if (!isInWindow) {
      jumpAnchor.current.release();
    } else if (jumpAnchor.current.blocksPaging(isInWindow, anchor)) {
      return;
    }
  }
  // With content 2500, viewport 800 and offset 1000, 700 are left below, less than 800, so a page
  // is asked for. A viewport of 0 asks for nothing.
  const { offset, viewport, content } = pinnedScrollMetrics.current;
  if (viewport > 0 && content - viewport - offset < viewport) void loadNewerMessages(paging);
}

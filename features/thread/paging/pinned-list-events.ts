/*
 * Turns the events of the pinned list into fresh scroll metrics, requests for newer pages, and the
 * switch to the live list. That switch needs a window without a newer cursor, no jump anchor that
 * still holds, and a view near the end. It is tried when a drag or its momentum ends, and when the
 * height changes after the last page has joined.
 */
import type { ListEvents, ListScrollEvent } from "#platform/lists/live-list.tsx";
import { jumpTargetRow, loadNewerNearEnd } from "./newer-page.ts";
import type { ThreadPaging } from "./paging-context.ts";

/** Keeps the message that was jumped to in its place. */
function alignJumpTarget(paging: ThreadPaging) {
  const { history, scroll, anchor } = paging.latest();
  const jumpAnchor = history.jumpAnchor.current;
  if (!jumpAnchor.holds()) return;
  const { messageId, index } = jumpTargetRow(paging);
  const top = scroll.pinnedList.current?.rowTop(index);
  const offset =
    top === undefined
      ? jumpAnchor.align(anchor)
      : jumpAnchor.onMessageLayout(messageId, top, index, anchor);
  if (offset !== undefined) scroll.scrollPinnedTo(offset);
}

/** What happens on the pinned page: it loads on, and ends by giving way to the live list. */
export function createPinnedListEvents(paging: ThreadPaging): ListEvents {
  const { latest } = paging;

  function measure({ nativeEvent }: ListScrollEvent) {
    latest().history.pinnedScrollMetrics.current = {
      offset: nativeEvent.contentOffset.y,
      viewport: nativeEvent.layoutMeasurement.height,
      content: nativeEvent.contentSize.height,
    };
  }

  function returnToLatest(event: ListScrollEvent) {
    measure(event);
    const { history, scroll, showLatest } = latest();
    // Without a window this compares undefined with null, so the page doesn't count as joined.
    const isJoined = history.pinnedAroundRef.current?.newerCursor === null;
    if (isJoined && !history.jumpAnchor.current.holds() && scroll.pinnedNearEnd()) showLatest();
  }

  return {
    onLayout({ nativeEvent }) {
      latest().history.pinnedScrollMetrics.current.viewport = nativeEvent.layout.height;
      loadNewerNearEnd(paging);
    },
    onContentSizeChange(_width, height) {
      const { history, scroll, showLatest } = latest();
      const { joinPinnedAfterLayout, pinnedAroundRef } = history;
      history.pinnedScrollMetrics.current.content = height;
      alignJumpTarget(paging);
      // With 2400 noted at the commit, an event that still says 2400 is passed over, and one with
      // 2520 counts as the new rows being laid out.
      const isJoined =
        joinPinnedAfterLayout.current !== null && joinPinnedAfterLayout.current !== height;
      if (isJoined) {
        joinPinnedAfterLayout.current = null;
        const hasGap = (pinnedAroundRef.current?.newerCursor ?? null) !== null;
        if (!history.jumpAnchor.current.holds() && !hasGap && scroll.pinnedNearEnd()) {
          showLatest();
          // The live list takes over, so the pinned one needs no further page.
          return;
        }
      }
      loadNewerNearEnd(paging);
    },
    onScroll(event) {
      measure(event);
      loadNewerNearEnd(paging);
    },
    onScrollBeginDrag() {
      const { newerLoadFailed, jumpAnchor } = latest().history;
      // Paging that failed or stalled may try again from the next scroll event on.
      newerLoadFailed.current = false;
      jumpAnchor.current.release(); // the reader has taken over
    },
    onScrollEndDrag: returnToLatest,
    onMomentumScrollEnd: returnToLatest,
  };
}

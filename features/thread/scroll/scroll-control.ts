/*
 * Moves the live list and the pinned list of a thread and reports their state through `publish`
 * and `highlight`. List events go through `createLiveListEvents` to the scroll behavior, whose
 * commands come back to `performScroll`. The object outlives single renders, so options are read
 * through `latest()` at each use; a captured copy would go stale. `openThread` has to run for each
 * new thread, and what it returns when that thread is left.
 */
import type { HelperToggle } from "#features/messages/types.ts";
import type { HistoryPageHandle } from "#platform/lists/history-page.tsx";
import type { LiveListHandle } from "#platform/lists/live-list.tsx";
import { nearEnd } from "#shared/thread/near-end.ts";
import { closeThreadWindow } from "../history/close-window.ts";
import { isWindowOpen } from "../history/reading-place.ts";
import type { ScrollCommand, ThreadScrollState } from "../history/scrolled-list.ts";
import type { Cell, ThreadHistory } from "../history/types.ts";
import { createLiveListEvents } from "./live-list-events.ts";
import { ThreadScrollBehavior } from "./thread-scroll-behavior.ts";
import type { LatestRowKey } from "./types.ts";

/** How long, in milliseconds, a message stands out that was jumped to. */
const highlightLasts = 1200;

export interface ScrollControlOptions {
  history: ThreadHistory;
  /** How far below the top a message stands that was jumped to. */
  anchor: number;
  latestRowKey: LatestRowKey;
  reducedMotion: boolean;
}

interface Shown {
  publish: (state: ThreadScrollState) => void;
  highlight: (messageId: string | null) => void;
}

/** Scrolls the two lists of a thread. It stays the same object while the screen is open. */
export function createScrollControl(
  latest: () => ScrollControlOptions,
  { publish, highlight }: Shown,
) {
  let highlightTimer: ReturnType<typeof setTimeout> | undefined;
  const list: Cell<LiveListHandle | null> = { current: null };
  const pinnedList: Cell<HistoryPageHandle | null> = { current: null };
  // The event handlers below are given this instance once. Putting another into the cell would
  // leave them working with the old one.
  const behavior = { current: new ThreadScrollBehavior() };

  function performScroll(command: ScrollCommand | undefined) {
    // While a window of older messages is open, commands for the live list are dropped, not kept
    // for later.
    if (!command || isWindowOpen(latest().history)) return;
    behavior.current.onProgrammaticScroll();
    const animated = command === "smooth" && !latest().reducedMotion;
    // Offset 0 is the newest end of the live list. In the pinned list, offsets count from the top.
    list.current?.scrollToOffset({ offset: 0, animated });
  }

  // Publishes even if no scroll took place, since the state may have changed without a command.
  function follow(command: ScrollCommand | undefined) {
    performScroll(command);
    publish(behavior.current.state());
  }

  function scrollPinnedTo(y: number) {
    pinnedList.current?.scrollTo({ y, animated: false });
    // Recorded by hand, so `pinnedNearEnd` is right at once and needn't wait for a scroll event.
    latest().history.pinnedScrollMetrics.current.offset = y;
  }

  function layoutJumpRow(messageId: string, y: number, index: number) {
    const { history, anchor } = latest();
    const offset = history.jumpAnchor.current.onMessageLayout(messageId, y, index, anchor);
    // No offset means that this row's layout gives no reason to scroll, so the highlight is left
    // alone too.
    if (offset === undefined) return;
    scrollPinnedTo(offset);
    highlight(messageId);
    // Otherwise the timer of an earlier jump would end this highlight too soon.
    clearTimeout(highlightTimer);
    highlightTimer = setTimeout(() => highlight(null), highlightLasts);
    // Rows above may get another height meanwhile.
    requestAnimationFrame(() => {
      const again = history.jumpAnchor.current.align(latest().anchor);
      if (again !== undefined) scrollPinnedTo(again);
    });
  }

  const liveList = createLiveListEvents({
    behavior: behavior.current,
    performScroll,
    publish,
    // Reading resets the flag, so one loaded page excuses one growth of the list. The next growth
    // counts as new content again.
    takeOlderPage() {
      const { loadingOlderContent } = latest().history;
      const isOlderPage = loadingOlderContent.current;
      loadingOlderContent.current = false;
      return isOlderPage;
    },
    isElsewhere: () => isWindowOpen(latest().history),
    latestRowKey: () => latest().latestRowKey,
  });

  const helperToggle: HelperToggle = (_measure, toggle, expanding) => {
    // The list is held before the toggle changes the height. Folding up needs no hold.
    if (expanding) list.current?.hold();
    toggle();
  };

  return {
    list,
    pinnedList,
    behavior,
    performScroll,
    follow,
    scrollPinnedTo,
    layoutJumpRow,
    helperToggle,
    liveListHandlers: liveList.events,
    pinnedNearEnd() {
      const { offset, viewport, content } = latest().history.pinnedScrollMetrics.current;
      // With content 2000, viewport 500 and offset 1450, 50 remain to be compared with `nearEnd`.
      // An unmeasured list would give a distance of 0, hence the check of the viewport.
      return viewport > 0 && content - viewport - offset <= nearEnd;
    },
    /** Begins anew at the newest end. Returns what ends it. */
    openThread(threadKey: string) {
      behavior.current.openThread(threadKey);
      closeThreadWindow(latest().history);
      // A flag left over from the thread before would make the first growth here pass for an older
      // page.
      latest().history.loadingOlderContent.current = false;
      publish(behavior.current.state());
      // Stops the pending timer, so a gesture from the old thread can't settle in the next one.
      return liveList.stopSettling;
    },
    // Only stops the timer; it doesn't take the highlight away.
    stopHighlight: () => clearTimeout(highlightTimer),
  };
}

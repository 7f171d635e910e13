import type { HelperToggle } from "#features/messages/types.ts";
import type { HistoryPageHandle } from "#platform/lists/history-page.tsx";
import type { LiveListEvents, LiveListHandle } from "#platform/lists/live-list.tsx";
import type { ScrollCommand, ScrolledList, ThreadScrollState } from "../history/scrolled-list.ts";
import type { Cell, PinnedThreadWindow } from "../history/types.ts";
import type { ThreadScrollBehavior } from "./thread-scroll-behavior.ts";

/** What the list looks at to find out whether something new has come. */
export interface LatestRowKey {
  messageId: string | null;
  /** The user's messages that are still on their way. */
  unsentKeys: readonly string[];
  own: boolean;
}

export interface ThreadListScroll extends ScrolledList {
  list: Cell<LiveListHandle | null>;
  pinnedList: Cell<HistoryPageHandle | null>;
  behavior: Cell<ThreadScrollBehavior>;
  state: ThreadScrollState;
  /** The window of older messages that is shown instead of the live list. */
  pinnedWindow: PinnedThreadWindow | null;
  /** The window's own; null while the live list is shown. */
  pinnedNewerCursor: number | null;
  highlightedMessageId: string | null;
  performScroll: (command: ScrollCommand | undefined) => void;
  pinnedNearEnd: () => boolean;
  scrollPinnedTo: (y: number) => void;
  /** Where a row of the pinned page was laid out. */
  layoutJumpRow: (messageId: string, y: number, index: number) => void;
  helperToggle: HelperToggle;
  liveListHandlers: LiveListEvents;
}

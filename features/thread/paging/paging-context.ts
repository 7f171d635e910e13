import type { LoadedMessage } from "#shared/thread/loaded-thread.ts";
import type { ThreadTarget } from "#shared/thread/thread-target.ts";
import type { Cell, ThreadHistory } from "../history/types.ts";
import type { ThreadListScroll } from "../scroll/types.ts";

export interface ThreadPagingOptions extends ThreadTarget {
  history: ThreadHistory;
  scroll: Pick<ThreadListScroll, "pinnedList" | "pinnedNearEnd" | "scrollPinnedTo">;
  visibleMessages: LoadedMessage[];
  /** How far below the top a message stands that was jumped to. */
  anchor: number;
  setError: (text: string) => void;
  showLatest: () => void;
}

/** Which pages are on their way, for the controls that tell so. */
export interface PagesLoading {
  loadingOlder: boolean;
  loadingNewer: boolean;
}

export interface ThreadPaging {
  latest: () => ThreadPagingOptions;
  isLoadingOlder: Cell<boolean>;
  showLoading: (change: Partial<PagesLoading>) => void;
}

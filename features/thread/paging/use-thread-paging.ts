/*
 * Ties the paging functions to one thread screen and tells which pages are loading. The functions
 * are made once and read the options through latest(), so they keep their identity while the
 * options change. The loading flags are state for drawing, apart from the cells that guard against
 * double requests.
 */
import { useState } from "react";
import type { ListEvents } from "#platform/lists/live-list.tsx";
import { useLatest } from "#ui/hooks/use-latest.ts";
import { loadOlderMessages } from "./older-page.ts";
import type { PagesLoading, ThreadPaging, ThreadPagingOptions } from "./paging-context.ts";
import { createPinnedListEvents } from "./pinned-list-events.ts";

export interface ThreadPagingHandle extends PagesLoading {
  loadOlderMessages: () => Promise<void>;
  pinnedListHandlers: ListEvents;
}

function createPaging(latest: ThreadPaging["latest"], showLoading: ThreadPaging["showLoading"]) {
  const paging: ThreadPaging = { latest, isLoadingOlder: { current: false }, showLoading };
  return {
    loadOlderMessages: () => loadOlderMessages(paging),
    pinnedListHandlers: createPinnedListEvents(paging),
  };
}

/** Loads the thread page by page: upwards when asked, downwards as the reader comes to the end. */
export function useThreadPaging(options: ThreadPagingOptions): ThreadPagingHandle {
  const [loading, setLoading] = useState<PagesLoading>({
    loadingOlder: false,
    loadingNewer: false,
  });
  const latest = useLatest(options);
  // Changes are merged, so loadingOlder going true leaves loadingNewer as it is, and both may load
  // at the same time.
  const [paging] = useState(() =>
    createPaging(latest, (change) => setLoading((current) => ({ ...current, ...change }))),
  );
  const { pinnedListHandlers } = paging;
  return { loadOlderMessages: paging.loadOlderMessages, pinnedListHandlers, ...loading };
}

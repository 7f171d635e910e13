import { useLayoutEffect, useState } from "react";
import type { ListEvents } from "#platform/lists/live-list.tsx";
import { loadOlderMessages } from "./older-page.ts";
import type { PagesLoading, ThreadPaging, ThreadPagingOptions } from "./paging-context.ts";
import { createPinnedListEvents } from "./pinned-list-events.ts";

export interface ThreadPagingHandle extends PagesLoading {
  loadOlderMessages: () => Promise<void>;
  pinnedListHandlers: ListEvents;
}

function createPaging(options: ThreadPagingOptions, showLoading: ThreadPaging["showLoading"]) {
  const paging: ThreadPaging = {
    latest: { current: options },
    isLoadingOlder: { current: false },
    showLoading,
  };
  return {
    update: (next: ThreadPagingOptions) => void (paging.latest.current = next),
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
  const [paging] = useState(() =>
    createPaging(options, (change) => setLoading((current) => ({ ...current, ...change }))),
  );
  useLayoutEffect(() => paging.update(options));
  const { pinnedListHandlers } = paging;
  return { loadOlderMessages: paging.loadOlderMessages, pinnedListHandlers, ...loading };
}

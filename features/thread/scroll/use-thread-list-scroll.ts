import { useEffect, useLayoutEffect, useState } from "react";
import { useReducedMotion } from "#platform/look/use-reduced-motion.ts";
import { reconcileThreadScrollState } from "#shared/thread/transcript.ts";
import { useLatest } from "#ui/hooks/use-latest.ts";
import type { ThreadScrollState } from "../history/scrolled-list.ts";
import type { ThreadHistoryState } from "../history/types.ts";
import { createScrollControl } from "./scroll-control.ts";
import type { LatestRowKey, ThreadListScroll } from "./types.ts";

export interface ThreadListScrollOptions {
  history: ThreadHistoryState;
  threadKey: string | undefined;
  /** How far below the top a message stands that was jumped to. */
  anchor: number;
  latestRowKey: LatestRowKey;
}

const atEnd: ThreadScrollState = { detached: false, unread: false };

/**
 * Tells of changes alone. React can't always see beforehand that a state is the same, and would draw
 * the whole screen to find out, with every line that a reply grows by.
 */
function publisher(show: (state: ThreadScrollState) => void) {
  let shown = atEnd;
  return (next: ThreadScrollState) => {
    const kept = reconcileThreadScrollState(shown, next);
    if (kept !== shown) show((shown = kept));
  };
}

/** Scrolls the live list and the pinned page of a thread. */
export function useThreadListScroll(options: ThreadListScrollOptions): ThreadListScroll {
  const { history, threadKey = "" } = options;
  const reducedMotion = useReducedMotion();
  const [state, show] = useState(atEnd);
  const [setState] = useState(() => publisher(show));
  const [highlightedMessageId, highlight] = useState<string | null>(null);
  const latest = useLatest({ ...options, reducedMotion });
  const [control] = useState(() => createScrollControl(latest, { publish: setState, highlight }));
  const { openThread, stopHighlight, ...scroll } = control;
  useLayoutEffect(() => openThread(threadKey), [openThread, threadKey]);
  useEffect(() => stopHighlight, [stopHighlight]);

  const { pinnedWindow } = history;
  return {
    ...scroll,
    state,
    setState,
    pinnedWindow,
    pinnedNewerCursor: pinnedWindow?.newerCursor ?? null,
    highlightedMessageId,
  };
}

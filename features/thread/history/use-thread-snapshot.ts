import { useEffect, useMemo, useState, useSyncExternalStore } from "react";
import { subscribeResponseStreaming } from "#client/stores/response-streaming.ts";
import { createThreadHistory } from "./thread-history.ts";
import type { ThreadHistoryState } from "./types.ts";

/** The thread of one screen. */
export function useThreadSnapshot(): ThreadHistoryState {
  const [history] = useState(createThreadHistory);
  const shown = useSyncExternalStore(history.subscribe, history.shown, history.shown);
  useEffect(
    // What the preference hides or shows is already here.
    () => subscribeResponseStreaming(() => history.commitSnap(history.snapRef.current)),
    [history],
  );
  return useMemo(() => ({ ...history, ...shown }), [history, shown]);
}

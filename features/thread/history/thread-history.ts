import { getCachedResponseStreamingEnabled } from "#client/stores/response-streaming.ts";
import { createListeners, type Listeners } from "#shared/state/listeners.ts";
import { liveMessageComposing } from "#shared/thread/live-message.ts";
import { isLiveReply, threadParts } from "#shared/thread/live-messages.ts";
import type { LoadedThread } from "#shared/thread/loaded-thread.ts";
import { withLiveStreamingProgress } from "#shared/thread/response-streaming.ts";
import { isSameRecord } from "#ui/hooks/keep.ts";
import { closeThreadWindow } from "./close-window.ts";
import { reconcileVisibleThreadSnapshot } from "./reconcile-snapshot.ts";
import { ThreadJumpAnchor } from "./thread-jump-anchor.ts";
import type { Cell, ShownThread, ThreadHistory } from "./types.ts";

export interface ThreadHistoryStore extends ThreadHistory, Pick<Listeners, "subscribe"> {
  shown: () => ShownThread;
}

/** Text that grows 20 times a second reads as flowing, and leaves the other frames to scrolling. */
const RENDER_GAP_MS = 50;

const cell = <Value>(current: Value): Cell<Value> => ({ current });

function composingBots(thread: LoadedThread | null): string {
  if (!thread) return "";
  const writing = threadParts(thread.messages).moving.filter(
    (message) => isLiveReply(message) && liveMessageComposing(message.blocks),
  );
  return writing
    .map(({ botId }) => botId ?? thread.botId ?? "")
    .toSorted()
    .join(",");
}

export function createThreadHistory(): ThreadHistoryStore {
  const listeners = createListeners();
  let shown: ShownThread = {
    snap: null,
    composingBots: "",
    showingSaved: false,
    isDeleted: false,
    pinnedWindow: null,
  };
  let frame: number | undefined;
  let eventsShownAt = -Infinity;

  /** Draws nothing when nothing that can be seen has changed. */
  function show(changes: Partial<ShownThread>) {
    const next = { ...shown, ...changes };
    if (isSameRecord(next, shown)) return;
    shown = next;
    listeners.notify();
  }

  function showCommitted() {
    if (frame !== undefined) cancelAnimationFrame(frame);
    frame = undefined;
    const thread = history.snapRef.current;
    const visible =
      thread && withLiveStreamingProgress(thread, getCachedResponseStreamingEnabled());
    show({
      snap: reconcileVisibleThreadSnapshot(shown.snap, visible),
      composingBots: composingBots(thread),
      pinnedWindow: history.pinnedAroundRef.current,
    });
  }

  function showEvents() {
    if (performance.now() - eventsShownAt < RENDER_GAP_MS) {
      frame = requestAnimationFrame(showEvents);
      return;
    }
    eventsShownAt = performance.now();
    showCommitted();
  }

  const history: ThreadHistory = {
    commitSnap(next) {
      history.snapRef.current = next;
      showCommitted();
    },
    commitWithFrame(next) {
      history.snapRef.current = next;
      frame ??= requestAnimationFrame(showEvents);
    },
    setShowingSaved: (showingSaved) => show({ showingSaved }),
    setDeleted: (isDeleted) => show({ isDeleted }),
    clear() {
      closeThreadWindow(history);
      history.historyEpoch.current += 1;
      const thread = history.snapRef.current;
      history.commitSnap(thread && { ...thread, messages: [], olderCursor: null, run: null });
    },
    snapRef: cell(null),
    snapshotOrigin: cell(null),
    pendingSave: cell(null),
    expandedHistoryThread: cell(null),
    historyEpoch: cell(0),
    jumpGeneration: cell(0),
    refreshGeneration: cell(0),
    pinnedAroundRef: cell(null),
    jumpAnchor: cell(new ThreadJumpAnchor()),
    joinPinnedAfterLayout: cell(null),
    newerLoadFailed: cell(false),
    pinnedScrollMetrics: cell({ offset: 0, viewport: 0, content: 0 }),
    loadingOlderContent: cell(false),
    loadingNewerContent: cell(false),
  };

  return { ...history, subscribe: listeners.subscribe, shown: () => shown };
}

import { subscribeThread } from "#client/api/thread-stream.ts";
import { errorText } from "#client/errors/error-text.ts";
import { savedChatTarget } from "#client/saved/saved-chats.ts";
import { noteSession } from "#client/session/note-session.ts";
import { createBackOff } from "#shared/net/back-off.ts";
import { isRetryableError } from "#shared/net/failures.ts";
import { createRefreshCoalescer } from "#shared/net/refresh-coalescer.ts";
import { chatAddress, type ChatAddress, type ThreadTarget } from "#shared/thread/thread-target.ts";
import { askOpenedThread, type askThread } from "./ask-thread.ts";
import { createEventDuties, foldEvent, seeToSkippedEvents } from "./live-events.ts";
import { holdsOlderPages } from "./reading-place.ts";
import { refreshThread } from "./refresh-thread.ts";
import { holdsThread, showSavedThread } from "./saved-copy.ts";
import type { ThreadSync } from "./sync-context.ts";

const firstWaitMs = 250;

const failureOf = (work: Promise<unknown>): Promise<unknown> =>
  work.then(
    () => undefined,
    (failure: unknown) => failure,
  );

/**
 * Shows the saved copy, loads the thread and then reads its events, again and again from where they
 * broke off. Returns what ends it.
 */
export function followThread(sync: ThreadSync, target: ThreadTarget): () => void {
  const chat = chatAddress(target);
  if (!chat) return () => {};
  const { history } = sync.latest();
  sync.subscription.current += 1;
  sync.liveSubscribed.current = false;
  const controller = new AbortController();
  const { signal } = controller;
  const isSameSession = noteSession({ server: false });
  const isCurrent = () => !signal.aborted && isSameSession();
  const refresh = (ask?: typeof askThread) => refreshThread(sync, target, ask);
  const coalescer = createRefreshCoalescer(async () => {
    if (isCurrent() && !holdsOlderPages(history)) await refresh();
  });
  const refreshSoon = () => void coalescer.invalidate().catch(() => {}); // the timer tries again

  void showSavedThread(sync, target, signal);
  void follow({ sync, chat, signal, isCurrent, refresh, refreshSoon });
  return () => {
    coalescer.dispose();
    controller.abort();
  };
}

interface Following {
  sync: ThreadSync;
  chat: ChatAddress;
  signal: AbortSignal;
  isCurrent: () => boolean;
  refresh: (ask?: typeof askThread) => Promise<{ cursor?: number } | undefined>;
  refreshSoon: () => void;
}

async function follow(following: Following) {
  const { sync, chat, signal, isCurrent, refresh, refreshSoon } = following;
  const { history } = sync.latest();
  const own = sync.subscription.current;
  const first = sync.streamCursor.current ?? (await loadCursor(following));
  // A thread that can only be read is kept current by the refresh timer.
  if (first === undefined || !isCurrent() || sync.latest().readOnly) return;

  let cursor = first;
  sync.streamCursor.current = cursor;
  const backOff = createBackOff(signal, firstWaitMs);
  const seeTo = createEventDuties(sync, refreshSoon);
  while (isCurrent()) {
    sync.liveSubscribed.current = true;
    const reading = subscribeThread(
      chat,
      cursor,
      (event) => {
        if (!isCurrent()) return;
        cursor = Math.max(cursor, event.seq ?? -1);
        backOff.reset();
        foldEvent(history, event);
        for (const events of sync.eventsDuringJumps) events.push(event);
        sync.streamCursor.current = cursor;
        seeTo(event);
      },
      signal,
    );
    const streamFailure = await failureOf(reading);
    if (sync.subscription.current === own) sync.liveSubscribed.current = false;
    if (signal.aborted) return;
    if (!isRetryableError(streamFailure)) {
      await failureOf(refresh()); // tells a deleted thread and a session that has ended
      return;
    }
    // Only a refresh gets the thread past an event that is over the size limit.
    const skipsRefresh = holdsOlderPages(history) && !(streamFailure instanceof RangeError);
    const refreshFailure = skipsRefresh ? undefined : await failureOf(refresh());
    if (!isCurrent() || !isRetryableError(refreshFailure)) return;
    const refreshed = history.snapRef.current?.cursor ?? -1;
    if (refreshed > cursor) {
      cursor = refreshed;
      sync.streamCursor.current = cursor;
      seeToSkippedEvents(sync);
    }
    await backOff.wait(streamFailure, refreshFailure);
  }
}

/**
 * Events are read from a loaded thread on: from the start they would repeat its whole history. So
 * this goes on until the thread has been loaded, or the server refuses it.
 */
async function loadCursor({ sync, signal, isCurrent, refresh }: Following) {
  const opened = sync.latest().messageId ? await cursorAfterJump(sync) : undefined;
  if (opened !== undefined) return opened;
  const backOff = createBackOff(signal, firstWaitMs);
  while (isCurrent()) {
    const { readOnly } = sync.latest();
    let failure: unknown;
    try {
      const thread = await refresh(askOpenedThread);
      if (thread?.cursor !== undefined) return thread.cursor;
    } catch (error) {
      failure = error;
      if (isCurrent()) sync.latest().setError(errorText(error));
    }
    if (readOnly || !isRetryableError(failure)) return undefined;
    await backOff.wait(failure);
  }
  return undefined;
}

/** A snapshot fetched apart from the jump's might be a later one, and skip what lies between. */
async function cursorAfterJump(sync: ThreadSync) {
  await sync.opening;
  return sync.latest().history.snapRef.current?.cursor;
}

/** Nothing of another thread stays on the screen, not even for a moment. */
export function leaveOtherThread({ latest }: ThreadSync): void {
  const { history, botId, groupId } = latest();
  if (!history.snapRef.current || holdsThread(history, savedChatTarget({ botId, groupId }))) return;
  history.commitSnap(null);
  history.setShowingSaved(false);
}

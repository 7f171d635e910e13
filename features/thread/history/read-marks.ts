import { notePlace } from "#client/api/note-place.ts";
import { rpc } from "#client/api/rpc.ts";
import { showFailure } from "#client/errors/show-failure.ts";
import { dismissThreadNotifications } from "#client/notifications/thread-notifications.ts";
import { t } from "#i18n/t.ts";
import { appState } from "#platform/runtime/app-state.ts";
import { createChatQueues } from "#shared/thread/chat-queues.ts";
import type { LoadedMessage } from "#shared/thread/loaded-thread.ts";
import { chatAddress, type ThreadTarget } from "#shared/thread/thread-target.ts";
import type { ReadBoundary } from "#shared/thread/transcript.ts";
import type { Cell } from "./types.ts";

export interface Visit {
  threadKey: string | undefined;
  focused: boolean;
  count: number;
}

export interface VisitedThread extends ThreadTarget {
  visit: Visit;
  readOnly: boolean;
}

interface ReadMarksOptions {
  latest: VisitedThread;
  /** The server has answered, in the visit given first. */
  onRead: (currentVisit: number, reported: ReadBoundary) => void;
  onUnread: (visit: number, messageId: string) => void;
}

/** Tells the server what has been read, and what hasn't after all. */
export function createReadMarks({ latest, onRead, onUnread }: ReadMarksOptions) {
  const queue = createChatQueues();
  const activeThreadId: Cell<string | undefined> = { current: undefined };
  const readVisibleTarget: Cell<string | null> = { current: null };
  /** The visit in which the reader wants the thread to stay unread. */
  let unreadVisit: number | undefined;
  /** The visit whose mark waits for its turn. */
  let waitingVisit: number | undefined;

  const canMark = (visit: number) =>
    visit === latest.visit.count &&
    visit !== unreadVisit &&
    latest.visit.focused &&
    appState.current() === "active";

  function markReadIfVisible() {
    const { count, threadKey } = latest.visit;
    const chat = chatAddress(latest);
    const isMarked = readVisibleTarget.current === threadKey;
    if (!chat || !threadKey || latest.readOnly || isMarked || !canMark(count)) return;
    readVisibleTarget.current = threadKey;
    const threadId = activeThreadId.current;
    if (threadId) dismissThreadNotifications({ threadId }).catch(() => {});
    if (waitingVisit === count) return; // it will cover what has come since
    waitingVisit = count;
    void queue(threadKey, async () => {
      waitingVisit = undefined;
      const answer = canMark(count)
        ? await rpc("threads/markRead", chat).catch(() => undefined)
        : undefined;
      if (answer) onRead(latest.visit.count, { visit: count, seq: answer.unreadAfterSeq });
      // The next occasion tries again.
      else if (readVisibleTarget.current === threadKey) readVisibleTarget.current = null;
    });
  }

  function markUnreadFrom({ id: messageId }: Pick<LoadedMessage, "id">) {
    const { count, threadKey } = latest.visit;
    const chat = chatAddress(latest);
    if (!chat || !threadKey) return;
    unreadVisit = count;
    // At its turn the person may be in another space.
    const place = notePlace();
    void queue(threadKey, async () => {
      try {
        await rpc("threads/markUnread", { ...chat, messageId }, await place());
        if (latest.visit.count === count) onUnread(count, messageId);
      } catch (error) {
        if (unreadVisit === count) unreadVisit = undefined;
        showFailure(t("Could not update chat"), error);
      }
    });
  }

  return {
    activeThreadId,
    readVisibleTarget,
    markReadIfVisible,
    markUnreadFrom,
    /** Call it after every drawing. */
    update(next: VisitedThread) {
      if (next.visit.count !== latest.visit.count) readVisibleTarget.current = null;
      latest = next;
    },
  };
}

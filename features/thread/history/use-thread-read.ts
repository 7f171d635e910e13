import { useEffect, useLayoutEffect, useState } from "react";
import { notifyChatNews } from "#client/stores/chat-news.ts";
import type { LoadedMessage } from "#shared/thread/loaded-thread.ts";
import type { ThreadTarget } from "#shared/thread/thread-target.ts";
import { type ReadBoundary, settleReadBoundary } from "#shared/thread/transcript.ts";
import { createReadMarks, type Visit } from "./read-marks.ts";
import type { Cell } from "./types.ts";

export interface ThreadRead {
  /** The group's id, else the bot's. */
  threadKey: string | undefined;
  /** For the notifications of the thread; the screen keeps it up to date. */
  activeThreadId: Cell<string | undefined>;
  /** The thread that has been marked as read in this visit. Without it, it may be marked again. */
  readVisibleTarget: Cell<string | null>;
  /** After which number the thread was unread when the reader came; null for no divider. */
  readSeq: number | null;
  /** The reader has answered: the divider goes. */
  markCaughtUp: () => void;
  markedUnreadMessageId: string | undefined;
  markUnreadFrom: (message: Pick<LoadedMessage, "id">) => void;
  markReadIfVisible: () => void;
}

interface MarkedUnread {
  visit: number;
  messageId: string;
}

/**
 * Marks the thread as read, once for each visit: the time in which the screen shows one thread
 * without another screen on top.
 */
export function useThreadRead(
  options: ThreadTarget & { focused: boolean; readOnly: boolean },
): ThreadRead {
  const { botId, groupId, focused } = options;
  const threadKey = groupId ?? botId;
  const [visit, setVisit] = useState<Visit>({ threadKey, focused, count: 0 });
  if (visit.threadKey !== threadKey || visit.focused !== focused) {
    const isNew = visit.threadKey !== threadKey || focused;
    setVisit({ threadKey, focused, count: isNew ? visit.count + 1 : visit.count });
  }

  const [boundary, setBoundary] = useState<ReadBoundary>();
  const [markedUnread, setMarkedUnread] = useState<MarkedUnread>();
  const [marks] = useState(() =>
    createReadMarks({
      latest: { ...options, visit },
      onRead(current, reported) {
        setBoundary((known) => settleReadBoundary(known, current, reported));
        notifyChatNews();
      },
      onUnread(count, messageId) {
        setMarkedUnread({ visit: count, messageId });
        notifyChatNews();
      },
    }),
  );
  useLayoutEffect(() => marks.update({ ...options, visit }));
  useEffect(() => marks.markReadIfVisible(), [marks, visit.count]);

  return {
    threadKey,
    activeThreadId: marks.activeThreadId,
    readVisibleTarget: marks.readVisibleTarget,
    readSeq: boundary?.visit === visit.count ? boundary.seq : null,
    markCaughtUp: () => setBoundary({ visit: visit.count, seq: null }),
    markedUnreadMessageId: markedUnread?.visit === visit.count ? markedUnread.messageId : undefined,
    markUnreadFrom: marks.markUnreadFrom,
    markReadIfVisible: marks.markReadIfVisible,
  };
}

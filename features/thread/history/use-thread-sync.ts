import { useEffect, useLayoutEffect, useState } from "react";
import { errorText } from "#client/errors/error-text.ts";
import { t } from "#i18n/t.ts";
import type { LoadedThread } from "#shared/thread/loaded-thread.ts";
import { chatAddress, type ThreadTarget } from "#shared/thread/thread-target.ts";
import { useIsSpaceGone } from "#ui/hooks/leaving.ts";
import { useLatest } from "#ui/hooks/use-latest.ts";
import { chosenChats } from "./chosen-chats.ts";
import { followThread, leaveOtherThread } from "./follow-thread.ts";
import { applyThreadMessageJump, type MessageJump } from "./message-jump.ts";
import { noteDeletion, refreshThread } from "./refresh-thread.ts";
import { useRefreshTimer } from "./refresh-timer.ts";
import { useSavedCopy } from "./saved-copy.ts";
import type { ScrollCommand } from "./scrolled-list.ts";
import { showLatestThread } from "./show-latest.ts";
import { isShownThread, type ThreadSync, type ThreadSyncOptions } from "./sync-context.ts";
import type { ThreadHistoryState } from "./types.ts";

export interface ThreadSyncHandle {
  /** Whether the screen still shows exactly this chat. */
  isCurrentTarget: (botId: string | undefined, groupId: string | undefined) => boolean;
  /** Resolves with the thread then on screen. Fails as the call does. */
  refresh: () => Promise<LoadedThread | undefined>;
  applyMessageJump: (jump: MessageJump) => Promise<void>;
  /** With the scrolling that leads there, when it isn't to glide. */
  showLatest: (command?: ScrollCommand) => void;
}

function createSync(latest: ThreadSync["latest"]) {
  const sync: ThreadSync = {
    latest,
    streamCursor: { current: null },
    eventsDuringJumps: new Set(),
    liveSubscribed: { current: false },
    subscription: { current: 0 },
  };
  return {
    sync,
    handle: createHandle(sync),
    /** The events of another thread or session are counted anew. */
    forgetCursor: () => void (sync.streamCursor.current = null),
  };
}

/** Keeps the thread of a screen current for as long as the screen is open. */
export function useThreadSync(
  options: ThreadSyncOptions & { history: ThreadHistoryState },
): ThreadSyncHandle {
  const { history, botId, groupId, readOnly, foreground, sessionEpoch } = options;
  // A link may name a message of a covered chat. The jump waits until that chat is followed again.
  const [messageId, setMessageId] = useState(foreground ? options.messageId : undefined);
  if (foreground && messageId !== options.messageId) setMessageId(options.messageId);
  const latest = useLatest(options);
  const [{ sync, handle, forgetCursor }] = useState(() => createSync(latest));
  useLayoutEffect(() => leaveOtherThread(sync), [sync, botId, groupId]);

  useSavedCopy(history, { botId, groupId }, foreground);
  const status = history.snap?.run?.status;
  useRefreshTimer(sync, { botId, groupId }, { foreground, readOnly, status });

  const isSpaceGone = useIsSpaceGone();
  useEffect(() => {
    if (isSpaceGone) noteDeletion(latest().history, { botId, groupId });
  }, [latest, isSpaceGone, botId, groupId]);

  useEffect(
    () => chosenChats.subscribe((chat) => isShownThread(sync, chat) && showLatestThread(sync)),
    [sync],
  );
  useEffect(forgetCursor, [forgetCursor, botId, groupId, sessionEpoch]);
  // Before the one below, which begins where the jump has brought the thread.
  useEffect(
    () => (messageId ? openRoute(sync, { botId, groupId, messageId }) : undefined),
    [sync, botId, groupId, messageId, sessionEpoch],
  );
  useEffect(
    () => (foreground ? followThread(sync, { botId, groupId }) : undefined),
    [sync, botId, groupId, foreground, readOnly, sessionEpoch],
  );

  return handle;
}

function createHandle(sync: ThreadSync): ThreadSyncHandle {
  const target = (): ThreadTarget => {
    const { botId, groupId } = sync.latest();
    return { botId, groupId };
  };
  return {
    isCurrentTarget: (botId, groupId) => isShownThread(sync, { botId, groupId }),
    refresh: () => refreshThread(sync, target()),
    applyMessageJump: (jump) => jumpToMessage(sync, jump),
    showLatest: (command) => showLatestThread(sync, command),
  };
}

/** The stream may have begun behind the thread that the jump takes from the server. */
async function jumpToMessage(sync: ThreadSync, jump: MessageJump): Promise<void> {
  await applyThreadMessageJump(sync, jump);
  const { snapRef } = sync.latest().history;
  const isBehind = (sync.streamCursor.current ?? -1) > (snapRef.current?.cursor ?? -1);
  const { botId, groupId } = sync.latest();
  if (isBehind || !snapRef.current) await refreshThread(sync, { botId, groupId }).catch(() => {});
}

/** Returns what is to be done when the route has changed. */
function openRoute(sync: ThreadSync, jump: MessageJump) {
  if (!chatAddress(jump)) return undefined;
  let isInRoute = true;
  async function open() {
    await openMessage(sync, jump);
    if (isInRoute) sync.latest().forgetMessage();
  }
  sync.opening = open();
  return () => {
    isInRoute = false;
  };
}

async function openMessage(sync: ThreadSync, jump: MessageJump) {
  const isShown = () => isShownThread(sync, jump);
  try {
    await jumpToMessage(sync, jump);
  } catch (error) {
    if (!isShown()) return;
    const text = errorText(error, t("Could not open message"));
    sync.latest().setError(text);
    const { history } = sync.latest();
    if (history.snapRef.current) return;
    // Better the newest messages than none. Loading them takes the error away.
    await refreshThread(sync, jump).catch(() => {});
    if (isShown()) sync.latest().setError(text);
  }
}

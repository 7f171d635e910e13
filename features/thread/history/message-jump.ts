import { rpc } from "#client/api/rpc.ts";
import type { ThreadMessagePage } from "#contract/messages/message.ts";
import type { ThreadEvent } from "#shared/thread/loaded-thread.ts";
import { keepMessageIdentity } from "#shared/thread/message-identity.ts";
import { foldPeerReplies, jumpTargetId } from "#shared/thread/peer-replies.ts";
import { chatAddress, type ThreadTarget } from "#shared/thread/thread-target.ts";
import { openThreadWindow, type ThreadWindow } from "#shared/thread/thread-window.ts";
import { closeThreadWindow } from "./close-window.ts";
import { fetchInScope } from "./fetch-in-scope.ts";
import { withEvent } from "./live-events.ts";
import { isShownThread, type ThreadSync } from "./sync-context.ts";
import type { ThreadHistory } from "./types.ts";

export interface MessageJump extends ThreadTarget {
  messageId: string;
}

const withReceipts = { includePeerReceipts: true };

/**
 * Opens the stretch of the thread around a message, or the newest messages when the server doesn't
 * find it. Without effect when something else happened meanwhile. Fails as its calls do.
 */
export async function applyThreadMessageJump(sync: ThreadSync, jump: MessageJump): Promise<void> {
  const { history } = sync.latest();
  const target: ThreadTarget = jump.groupId ? { groupId: jump.groupId } : { botId: jump.botId };
  const chat = chatAddress(target);
  if (!chat) return;
  const epoch = history.historyEpoch.current;
  history.jumpGeneration.current += 1;
  const generation = history.jumpGeneration.current;
  const around = { messageId: jump.messageId };

  const meanwhile: ThreadEvent[] = [];
  sync.eventsDuringJumps.add(meanwhile);
  const fetched = await fetchInScope(() =>
    Promise.all([rpc("threads/get", chat), rpc("threads/messages", { ...chat, around })]),
  ).finally(() => sync.eventsDuringJumps.delete(meanwhile));
  const isOvertaken =
    history.historyEpoch.current !== epoch || history.jumpGeneration.current !== generation;
  if (!fetched || isOvertaken || !isShownThread(sync, target)) return;

  const [newest, page] = fetched.answer;
  const messageId = jumpTargetId(foldPeerReplies(page.messages, withReceipts), jump.messageId);
  const isFound = page.messages.some(({ id }) => id === messageId);
  const window = isFound ? openThreadWindow(newest, page) : { snapshot: newest, newerCursor: null };
  if (isFound) openPinnedWindow(history, { ...target, messageId }, page, window);
  else closeThreadWindow(history);
  history.snapshotOrigin.current = fetched.origin;

  const { scroll, setExpandedPeerMarkers } = sync.latest();
  scroll.setState(scroll.behavior.current.state());
  const marker = foldPeerReplies(window.snapshot.messages, withReceipts).markerOf.get(messageId);
  if (isFound && marker !== undefined) {
    setExpandedPeerMarkers((expanded) => new Set(expanded).add(marker));
  }
  // The fetched thread may be older than these events. A refresh would never catch up with a reply.
  const current = meanwhile.reduce(withEvent, window.snapshot);
  history.commitSnap(keepMessageIdentity(current, history.snapRef.current));
  history.setShowingSaved(false);
}

function openPinnedWindow(
  history: ThreadHistory,
  target: MessageJump,
  { threadId }: ThreadMessagePage,
  { newerCursor }: ThreadWindow,
) {
  history.expandedHistoryThread.current = threadId;
  const jump = history.jumpGeneration.current;
  history.pinnedAroundRef.current = { ...target, threadId, newerCursor, jump };
  history.jumpAnchor.current.begin(target.messageId);
  history.newerLoadFailed.current = false;
  history.joinPinnedAfterLayout.current = null;
  history.pinnedScrollMetrics.current = { offset: 0, viewport: 0, content: 0 };
}

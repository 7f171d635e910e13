import type { ThreadSnapshot } from "#contract/messages/message.ts";
import {
  type ActivitySnapshot,
  createLogoAvatarActivityStore,
} from "#shared/thread/activity-store.ts";
import type { ThreadTarget } from "#shared/thread/thread-target.ts";

const REMEMBERED_CHATS = 100;

interface Remembered {
  /** When its request was sent, compared to the others'. */
  order: number;
  snapshot: ActivitySnapshot;
}

const store = createLogoAvatarActivityStore();
const snapshots = new Map<string, Remembered>();
let session = "";
let requests = 0;
let sources = 0;

/** What every bot is doing right now, fed by the threads that are open. */
export const mobileLogoAvatarActivity = {
  ...store,
  clear() {
    snapshots.clear();
    store.clear();
  },
};

/** Forgets everything when the server or the session is another one. */
export function syncMobileAvatarSession(apiBase: string, sessionGeneration: number): void {
  const current = `${sessionGeneration}:${apiBase}`;
  if (current === session) return;
  session = current;
  mobileLogoAvatarActivity.clear();
}

/** Taken before a thread is asked for, so that answers that overtake each other can be told apart. */
export function newMobileAvatarSnapshotRequest(): number {
  requests += 1;
  return requests;
}

function chatKey({ botId, groupId }: ThreadTarget): string | undefined {
  if (groupId) return `group:${groupId}`;
  return botId ? `bot:${botId}` : undefined;
}

export function rememberMobileAvatarSnapshot(
  thread: Pick<ThreadSnapshot, "groupId"> & ActivitySnapshot,
  order = newMobileAvatarSnapshotRequest(),
): void {
  const key = chatKey(thread);
  if (key === undefined) return;
  const { threadId, cursor, botId, run, activeRuns } = thread;
  const known = snapshots.get(key);
  const isOlderState = known?.snapshot.threadId === threadId && known.snapshot.cursor > cursor;
  if (known && (known.order > order || isOlderState)) return;
  const snapshot = { threadId, cursor, botId, run, activeRuns };
  snapshots.set(key, { order, snapshot });
  store.reconcile(snapshot);
  const [oldest] = snapshots.keys();
  if (snapshots.size > REMEMBERED_CHATS && oldest !== undefined) snapshots.delete(oldest);
}

/** Opens a source for the events of one chat that come after the cursor. */
export function beginMobileAvatarFeed(
  target: ThreadTarget,
  cursor: number,
): { source: string; threadId?: string } {
  sources += 1;
  const source = `mobile-avatar-${sources}`;
  const snapshot = snapshots.get(chatKey(target) ?? "")?.snapshot;
  // From an older one, the events up to the cursor would be missing.
  if (snapshot && snapshot.cursor >= cursor) store.hydrate(source, snapshot);
  return { source, threadId: snapshot?.threadId };
}

import type { ThreadEvent } from "#shared/thread/loaded-thread.ts";
import type { ThreadTarget } from "#shared/thread/thread-target.ts";
import type { ScrolledList } from "./scrolled-list.ts";
import type { Cell, ThreadHistory } from "./types.ts";

export interface ThreadSyncOptions extends ThreadTarget {
  history: ThreadHistory;
  scroll: ScrolledList;
  /** The message at which the route opens the thread. */
  messageId?: string | undefined;
  /** Takes it out of the route, so that a reload stays and the same link leads there again. */
  forgetMessage: () => void;
  readOnly: boolean;
  /** The app is in front, and no other chat covers this one. */
  foreground: boolean;
  /** The session that the screen was opened under. */
  sessionEpoch: number;
  /** What the screen shows now, for work that was begun for another thread. */
  activeBotId: Cell<string | undefined>;
  activeGroupId: Cell<string | undefined>;
  /** The thread that has been marked as read. */
  readVisibleTarget: Cell<string | null>;
  setExpandedPeerMarkers: (change: (expanded: ReadonlySet<string>) => ReadonlySet<string>) => void;
  setError: (text: string) => void;
  onRefreshed: (threadKey?: string) => void;
  refreshMentionBots: () => unknown;
  markReadIfVisible: () => void;
}

/** What keeps the thread of one screen current. It stays the same object. */
export interface ThreadSync {
  latest: () => ThreadSyncOptions;
  /** The last event that has arrived; null before the stream was opened. */
  streamCursor: Cell<number | null>;
  /** Each jump under way collects the events that come meanwhile. */
  eventsDuringJumps: Set<ThreadEvent[]>;
  /** The jump to the message that the route names. Never fails. */
  opening?: Promise<void>;
  /** Events are being read right now. */
  liveSubscribed: Cell<boolean>;
  /** Counts how often the events were subscribed to. */
  subscription: Cell<number>;
}

export function isShownThread({ latest }: ThreadSync, { botId, groupId }: ThreadTarget): boolean {
  const { activeBotId, activeGroupId } = latest();
  return activeBotId.current === botId && activeGroupId.current === groupId;
}

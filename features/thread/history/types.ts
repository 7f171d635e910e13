import type { SavedChatsScope } from "#client/saved/chat-files.ts";
import type { LoadedThread } from "#shared/thread/loaded-thread.ts";
import type { ThreadTarget } from "#shared/thread/thread-target.ts";
import type { ThreadJumpAnchor } from "./thread-jump-anchor.ts";

/** A value that the screen keeps. Changing it draws nothing. */
export interface Cell<Value> {
  current: Value;
}

/** A stretch of older messages that is open around one that the reader jumped to. */
export interface PinnedThreadWindow extends ThreadTarget {
  messageId: string;
  threadId: string;
  /** Tells two jumps to the same message apart. */
  jump: number;
  /** Where the window ends above a gap; null once it reaches the newest messages. */
  newerCursor: number | null;
  /** How far the server has looked while newer pages were loaded. */
  coveredThroughSeq?: number | undefined;
  /** Around which number the next newer page is asked for. */
  probeSeq?: number | undefined;
}

/** What the screen draws of its thread. */
export interface ShownThread {
  /** Null before anything is known. */
  snap: LoadedThread | null;
  /** The ids of the bots that are writing their reply, sorted and joined by ",". */
  composingBots: string;
  /** The copy from disk is shown until the server answers. */
  showingSaved: boolean;
  /** The server has no such thread any more. */
  isDeleted: boolean;
  /** The window as drawn; `pinnedAroundRef` may be ahead of it. */
  pinnedWindow: PinnedThreadWindow | null;
}

/** Holds the one thread of a screen. Its members stay the same while the screen is open. */
export interface ThreadHistory {
  /** The only way to change the thread. What `pinnedAroundRef` says is drawn along with it. */
  commitSnap: (next: LoadedThread | null) => void;
  /** The same for events, which may come in hundreds: they are drawn together, in a frame to come. */
  commitWithFrame: (next: LoadedThread) => void;
  setShowingSaved: (showing: boolean) => void;
  setDeleted: (isDeleted: boolean) => void;
  /** For when the server has cleared the thread. */
  clear: () => void;
  /** The thread last committed, with the reply text that the preference may hide. */
  snapRef: Cell<LoadedThread | null>;
  /** Under which person and space the thread may be saved. */
  snapshotOrigin: Cell<SavedChatsScope | null>;
  /** The write of the saved copy that is still to come. */
  pendingSave: Cell<(() => void) | null>;
  /** The thread that has more loaded than the server's newest page. */
  expandedHistoryThread: Cell<string | null>;
  /** Moves when the history starts over: what was asked for before is then dropped. */
  historyEpoch: Cell<number>;
  jumpGeneration: Cell<number>;
  refreshGeneration: Cell<number>;
  pinnedAroundRef: Cell<PinnedThreadWindow | null>;
  /** Holds the message that was jumped to in its place, until the reader takes over. */
  jumpAnchor: Cell<ThreadJumpAnchor>;
  /** The height of the pinned page when its window came to reach the newest messages. */
  joinPinnedAfterLayout: Cell<number | null>;
  newerLoadFailed: Cell<boolean>;
  pinnedScrollMetrics: Cell<ScrollMetrics>;
  loadingOlderContent: Cell<boolean>;
  loadingNewerContent: Cell<boolean>;
}

interface ScrollMetrics {
  offset: number;
  viewport: number;
  content: number;
}

/** The thread of a screen: what it draws, and the holder behind it. */
export interface ThreadHistoryState extends ThreadHistory, ShownThread {}

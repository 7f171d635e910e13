import { nearEnd } from "#shared/thread/near-end.ts";
import type { ScrollCommand, ThreadScrollState } from "../history/scrolled-list.ts";
import type { LatestRowKey } from "./types.ts";

const attached: ThreadScrollState = { detached: false, unread: false };

/** What is forgotten when another thread opens. */
const atStart = {
  laidOut: false,
  contentReady: false,
  viewportHeight: undefined as number | undefined,
  contentHeight: undefined as number | undefined,
  distanceFromEnd: 0,
  /** The finger is on the list. */
  dragging: false,
  /** A gesture is under way, which includes the way that the list glides after it. */
  userScrolling: false,
  /** Someone else wrote during the gesture. */
  pendingFollow: false,
  latestRowKey: undefined as LatestRowKey | undefined,
  /** The user's own message is on its way: the list stays with it. */
  followingOwnSend: undefined as ScrollCommand | undefined,
  currentState: attached,
};

/**
 * Decides when the live list follows what arrives and when it leaves the reader in peace. It only
 * answers: whoever asks does the scrolling.
 */
export class ThreadScrollBehavior {
  private threadKey: string | undefined;
  private now = { ...atStart };

  openThread(threadKey: string): void {
    if (threadKey === this.threadKey) return;
    this.threadKey = threadKey;
    this.now = { ...atStart };
  }

  /** Without a height when only what stands at the newest end was laid out anew. */
  onLayout(viewportHeight?: number): ScrollCommand | undefined {
    const { now } = this;
    now.laidOut = true;
    if (viewportHeight !== undefined) {
      now.viewportHeight = viewportHeight;
      this.onUserScroll(now.distanceFromEnd);
    }
    return now.contentReady && !now.userScrolling && !now.currentState.detached
      ? "jump"
      : undefined;
  }

  onOwnSend(): ScrollCommand {
    const { now } = this;
    const command = now.currentState.detached ? "jump" : "smooth";
    this.jumpToLatest();
    now.dragging = false;
    now.userScrolling = false;
    now.pendingFollow = false;
    now.followingOwnSend = command;
    return command;
  }

  /** Suppressed while the list shows something else than the newest messages. */
  onContentChanged(suppressed: boolean, latest: LatestRowKey): ScrollCommand | undefined {
    if (suppressed) return undefined;
    const { now } = this;
    const before = now.latestRowKey;
    now.contentReady = true;
    now.latestRowKey = latest;
    const unsentBefore = before?.unsentKeys ?? [];
    const isNewest = latest.messageId !== (before?.messageId ?? null);
    const isUnsentAdded = latest.unsentKeys.some((key) => !unsentBefore.includes(key));
    const isUnsentRemoved = unsentBefore.some((key) => !latest.unsentKeys.includes(key));
    const isFirst = !before || (before.messageId === null && unsentBefore.length === 0);

    const own = now.followingOwnSend;
    if ((isNewest && latest.own) || isUnsentRemoved) now.followingOwnSend = undefined;
    if (!isNewest && !isUnsentAdded) return undefined;

    const arrival = isFirst ? (now.laidOut ? "jump" : undefined) : "smooth";
    const { detached } = now.currentState;
    if (!isNewest || latest.own) {
      return own ?? (detached || now.userScrolling ? undefined : arrival);
    }
    if (now.userScrolling) now.pendingFollow = true;
    else if (isFirst || !detached) return arrival;
    if (detached) now.currentState = { detached: true, unread: true };
    return undefined;
  }

  onUserDragStart(): void {
    this.now.followingOwnSend = undefined;
    this.now.dragging = true;
    this.now.userScrolling = true;
  }

  onUserDragEnd(): void {
    this.now.dragging = false;
  }

  /** The list has come to rest. */
  onUserMomentumEnd(): ScrollCommand | undefined {
    const { now } = this;
    if (now.dragging) return undefined;
    now.userScrolling = false;
    if (now.followingOwnSend) return now.followingOwnSend;
    const isToFollow = now.pendingFollow && !now.currentState.detached;
    now.pendingFollow = false;
    return isToFollow ? this.jumpToLatest() : undefined;
  }

  onProgrammaticScroll(): void {
    this.now.pendingFollow = false;
    this.now.userScrolling = this.now.dragging;
  }

  isTrackingUserScroll(): boolean {
    return this.now.userScrolling;
  }

  onContentSizeChanged(contentHeight: number): ThreadScrollState {
    this.now.contentHeight = contentHeight;
    return this.onUserScroll(this.now.distanceFromEnd);
  }

  onUserScroll(offsetFromEnd: number): ThreadScrollState {
    const { now } = this;
    if (now.followingOwnSend) return this.state();
    const { contentHeight, viewportHeight } = now;
    const isMeasured = contentHeight !== undefined && viewportHeight !== undefined;
    const farthest = isMeasured ? Math.max(0, contentHeight - viewportHeight) : Infinity;
    now.distanceFromEnd = Math.min(Math.max(0, offsetFromEnd), farthest);
    const detached = now.distanceFromEnd > nearEnd;
    const unread = detached && (now.currentState.unread || now.pendingFollow);
    now.currentState = { detached, unread };
    return this.state();
  }

  jumpToLatest(): ScrollCommand {
    this.now.distanceFromEnd = 0;
    this.now.currentState = attached;
    return "smooth";
  }

  state(): ThreadScrollState {
    return { ...this.now.currentState };
  }
}

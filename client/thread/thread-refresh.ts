import { mergeThreadHistory, prependThreadHistoryPage } from "#shared/thread/history.ts";
import type { LoadedThread } from "#shared/thread/loaded-thread.ts";

export {
  mergeThreadHistory as mergeMobileSnapshot,
  prependThreadHistoryPage as prependMobileMessagePage,
};

/** For which chat a refresh was started, and what the screen shows now. */
interface RefreshedChat {
  /** Counts how often the screen started its history over. */
  requestEpoch: number;
  currentEpoch: number;
  targetBotId?: string;
  targetGroupId?: string;
  activeBotId?: string;
  activeGroupId?: string;
}

export interface ThreadRefresh extends RefreshedChat {
  fetched: LoadedThread;
  onScreen?: LoadedThread | null;
  /** Counts the refreshes. */
  requestGeneration: number;
  currentGeneration: number;
}

export function shouldApplyMobileThreadRefresh(refresh: RefreshedChat): boolean {
  return (
    refresh.requestEpoch === refresh.currentEpoch &&
    refresh.targetBotId === refresh.activeBotId &&
    refresh.targetGroupId === refresh.activeGroupId
  );
}

/** Whether a fetched snapshot replaces the one on screen, which is never taken back in time. */
export function mobileThreadRefreshResult(refresh: ThreadRefresh): {
  commit: boolean;
  snapshot: LoadedThread | null | undefined;
} {
  const { fetched, onScreen } = refresh;
  const isNewest = refresh.requestGeneration === refresh.currentGeneration;
  const isBehind =
    onScreen?.threadId === fetched.threadId && (fetched.cursor ?? -1) < (onScreen.cursor ?? -1);
  const commit = isNewest && !isBehind && shouldApplyMobileThreadRefresh(refresh);
  return { commit, snapshot: commit ? fetched : onScreen };
}

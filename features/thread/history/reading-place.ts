import type { ThreadHistory } from "./types.ts";

/** Older messages around one that the reader jumped to stand in the place of the newest ones. */
export const isWindowOpen = ({ pinnedAroundRef }: Pick<ThreadHistory, "pinnedAroundRef">) =>
  pinnedAroundRef.current !== null;

/** More than the newest page is loaded, and a fetched thread would take it from the reader. */
export const holdsOlderPages = ({ expandedHistoryThread }: ThreadHistory) =>
  expandedHistoryThread.current !== null;

import type { Cell } from "./types.ts";

/** Scrolls to the newest end, at once or gliding there. */
export type ScrollCommand = "jump" | "smooth";

export interface ThreadScrollState {
  /** The reader has left the newest end. */
  detached: boolean;
  /** Someone else has written since. */
  unread: boolean;
}

/** What the history asks of the list that shows it. */
export interface ScrolledList {
  behavior: Cell<{ state: () => ThreadScrollState; jumpToLatest: () => ScrollCommand }>;
  setState: (state: ThreadScrollState) => void;
  /** Performs the command and shows the state that follows from it. */
  follow: (command: ScrollCommand | undefined) => void;
}

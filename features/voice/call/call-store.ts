import { useSyncExternalStore } from "react";
import { createStore } from "#shared/state/store.ts";

export type CallPhase = "listening" | "thinking" | "speaking";

export interface CallExchange {
  role: "user" | "bot";
  text: string;
}

export interface CallSessionSnapshot {
  botId: string;
  botName: string;
  botColor: string;
  botAvatarSet?: string | undefined;
  phase: CallPhase;
  muted: boolean;
  transcriptOpen: boolean;
  /** What went wrong, or what the call waits for. */
  caption: string;
  /** The words of the person's turn: so far while they speak, and all while the bot thinks. */
  heard: string;
  exchanges: readonly CallExchange[];
}

// The store lies apart from the session, so that screens can follow it without loading that.
const store = createStore<CallSessionSnapshot | null>(null);

export const { subscribe, read: getSnapshot } = store;
/** For the running call alone. */
export const publishCall = store.set;

/** The messages of the running call carry it. */
export const { read: runningCallId, set: setRunningCallId } = createStore("");

export const useCallSession = () => useSyncExternalStore(subscribe, getSnapshot);

/** The bot that is on a call. Renders again only when that changes, not with every word heard. */
export const useCallBotId = () => useSyncExternalStore(subscribe, () => getSnapshot()?.botId);

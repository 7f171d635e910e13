import { useSyncExternalStore } from "react";
import { appState } from "#platform/runtime/app-state.ts";

/** "inactive", as during a call that comes in, still counts as the foreground. */
export const isForegroundState = (state: string): boolean => state !== "background";

const subscribe = (listener: () => void) => appState.onChange(listener);
const isForeground = () => isForegroundState(appState.current());

/** For whatever pauses while nobody can see it. */
export const useAppForeground = (): boolean =>
  useSyncExternalStore(subscribe, isForeground, isForeground);

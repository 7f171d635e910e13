import { useSyncExternalStore } from "react";
import { appState } from "#platform/runtime/app-state.ts";

const MINUTE = 60_000;

const startOfToday = () => new Date().setHours(0, 0, 0, 0);

/** A phone's timers rest in the background, where the day may end. */
function subscribe(listener: () => void) {
  const timer = setInterval(listener, MINUTE);
  const stop = appState.onChange(listener);
  return () => {
    clearInterval(timer);
    stop();
  };
}

/** When this day began. Draws anew only once it is over, for texts such as "Today". */
export const useToday = (): number => useSyncExternalStore(subscribe, startOfToday, startOfToday);

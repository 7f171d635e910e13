import { useSyncExternalStore } from "react";
import { appState } from "#platform/runtime/app-state.ts";

const startOfToday = () => new Date().setHours(0, 0, 0, 0);

function subscribe(listener: () => void) {
  let timer: ReturnType<typeof setTimeout>;
  function look() {
    clearTimeout(timer);
    timer = setTimeout(look, new Date().setHours(24, 0, 0, 0) - Date.now());
    listener();
  }
  look();
  // A phone's timers rest in the background, where the day may end.
  const stop = appState.onChange(look);
  return () => {
    clearTimeout(timer);
    stop();
  };
}

/** When this day began. Draws anew only once it is over, for texts such as "Today". */
export const useToday = (): number => useSyncExternalStore(subscribe, startOfToday, startOfToday);

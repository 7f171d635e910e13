import { useSyncExternalStore } from "react";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { createStore } from "#shared/state/store.ts";

const AIR = 8;

/** Of the card that floats above the screens during a call; 0 without one. */
const cardHeight = createStore(0);
export const setCallCardHeight = cardHeight.set;

/** Where that card begins: below the header of the inbox, which leaves room for a status bar. */
export const useCallCardTop = (): number => Math.max(useSafeAreaInsets().top, 20) + 52;

/** The room to leave for the card above what begins at `top`, measured from the window's own. */
export function useCallRoom(top: number): number {
  const cardTop = useCallCardTop();
  const height = useSyncExternalStore(cardHeight.subscribe, cardHeight.read);
  return height === 0 ? 0 : Math.max(0, cardTop + height + AIR - top);
}

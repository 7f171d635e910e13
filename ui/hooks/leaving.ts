import { createContext, useContext, useEffect, useEffectEvent } from "react";
import { dismissAlerts } from "#platform/controls/alert.tsx";
import { useBrowserBack } from "#platform/input/use-browser-back.ts";

/** False while another screen covers the one around. */
export const ScreenOpenContext = createContext(true);

/** Calls go to the selected space, which is the screen's own only while this is "ready". */
export const OwnSpaceContext = createContext<"ready" | "switching" | "gone">("ready");
export const useInSpace = (): boolean => useContext(OwnSpaceContext) === "ready";
/** Someone has deleted the screen's own space. */
export const useIsSpaceGone = (): boolean => useContext(OwnSpaceContext) === "gone";

/** For a menu, which goes along when another screen comes. False while that one is there. */
export function useLeaving(onLeave: () => void): boolean {
  const isOpen = useContext(ScreenOpenContext);
  const leave = useEffectEvent(onLeave);
  useEffect(() => {
    if (!isOpen) leave();
  }, [isOpen]);
  return isOpen;
}

/**
 * For a `Modal` that a screen renders itself: it would stay on top of the screen that comes next, and
 * the browser's Back would leave the screen below it. False while another screen is there, for one
 * that can't close yet because it is saving: it has to render nothing, and tells its failure when the
 * person is back.
 */
export function useCloseOnLeave(onClose: () => void): boolean {
  const isOpen = useLeaving(onClose);
  function stepBack() {
    dismissAlerts(); // they lie above the `Modal`, and go along with it as with a screen
    onClose();
  }
  useBrowserBack(isOpen ? stepBack : undefined);
  return isOpen;
}

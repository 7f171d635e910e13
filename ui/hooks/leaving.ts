import { createContext, useContext, useEffect, useEffectEvent } from "react";

/** False while another screen covers the one around. */
export const ScreenOpenContext = createContext(true);

/** False while the screen's own space is being selected again: calls would go to another one. */
export const InSpaceContext = createContext(true);
export const useInSpace = (): boolean => useContext(InSpaceContext);

/**
 * For a `Modal` that a screen renders itself: it would stay on top of the screen that comes next.
 * False while another screen is there, for one that can't close yet because it is saving: it has to
 * render nothing, and tells its failure when the person is back.
 */
export function useCloseOnLeave(onClose: () => void): boolean {
  const isOpen = useContext(ScreenOpenContext);
  const close = useEffectEvent(onClose);
  useEffect(() => {
    if (!isOpen) close();
  }, [isOpen]);
  return isOpen;
}

import { useEffect, useState } from "react";

export function useHeldTouch(isHeld: boolean): ((view: unknown) => void) | undefined {
  const [view, setView] = useState<unknown>();
  // A browser decides when the finger comes down whether a listener may stop it from scrolling, so
  // there has to be one before the view is lifted.
  useEffect(() => {
    if (!(view instanceof HTMLElement)) return undefined;
    const onMove = (event: TouchEvent) => {
      if (isHeld && event.cancelable) event.preventDefault();
    };
    view.addEventListener("touchmove", onMove, { passive: false });
    return () => view.removeEventListener("touchmove", onMove);
  }, [view, isHeld]);
  return setView;
}

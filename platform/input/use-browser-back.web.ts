import { useEffect, useEffectEvent } from "react";

export type * from "./use-browser-back.ts";

/** The way out of each thing that is open above a screen or within it. The last one goes first. */
const steps = new Set<() => void>();

// Held up before it begins, the movement leaves neither the history nor the router to be mended.
globalThis.window?.navigation?.addEventListener("navigate", (event) => {
  const stepBack = [...steps].at(-1);
  // The app itself moves in the history, too. And a page that nobody has touched since can't hold
  // anybody up.
  const isHeldUp = event.navigationType === "traverse" && event.userInitiated && event.cancelable;
  if (!stepBack || !isHeldUp) return;
  event.preventDefault();
  stepBack();
});

/** While a step is given, the browser's Back and Forward take that step and don't leave the screen. */
export function useBrowserBack(stepBack: (() => void) | undefined): void {
  const act = useEffectEvent(() => stepBack?.());
  const isOpen = stepBack !== undefined;
  useEffect(() => {
    if (!isOpen) return undefined;
    const step = () => act();
    steps.add(step);
    return () => void steps.delete(step);
  }, [isOpen]);
}

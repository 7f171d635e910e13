import { useEffect, useEffectEvent } from "react";

export type * from "./use-browser-back.ts";

/** The way out of each thing that is open above a screen or within it. The last one goes first. */
const steps = new Set<() => void>();

// Held up before it begins, the movement leaves neither the history nor the router to be mended.
globalThis.window?.navigation?.addEventListener("navigate", (event) => {
  const stepBack = [...steps].at(-1);
  const from = navigation.currentEntry?.index ?? 0;
  const leadsBack = event.navigationType === "traverse" && event.destination.index < from;
  // The app itself goes back in the history, too. And not every Back may be held up: not one to
  // another site, nor a second one without a touch in between.
  if (!stepBack || !leadsBack || !event.userInitiated || !event.cancelable) return;
  event.preventDefault();
  stepBack();
});

/** While a step is given, the browser's Back takes that step and doesn't leave the screen. */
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

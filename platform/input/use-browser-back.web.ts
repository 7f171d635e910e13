import { useEffect, useEffectEvent } from "react";

export type * from "./use-browser-back.ts";

/** The way out of each thing that is open above a screen or within it. The last one goes first. */
const steps = new Set<() => void>();

/** Marks the app's own movements. `userInitiated` doesn't tell: Firefox denies it of its own Back as well. */
const ownMove = {};

if ("navigation" in globalThis) {
  // A page in a frame may have entries of its own. The browser's `go` counts them, and the router would wait
  // for the answer in vain.
  history.go = (by = 0) => {
    const entry = navigation.entries()[(navigation.currentEntry?.index ?? 0) + by];
    // It is refused where another movement comes first.
    if (entry) navigation.traverseTo(entry.key, { info: ownMove }).committed?.catch(() => {});
  };

  // Held up before it begins, the movement leaves neither the history nor the router to be mended.
  navigation.addEventListener("navigate", (event) => {
    const stepBack = [...steps].at(-1);
    const from = navigation.currentEntry?.index ?? 0;
    const leadsBack = event.navigationType === "traverse" && event.destination.index < from;
    // Not every Back may be held up: not one to another site, nor a second one without a touch in between.
    if (!stepBack || !leadsBack || event.info === ownMove || !event.cancelable) return;
    event.preventDefault();
    stepBack();
  });
}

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

import { useSyncExternalStore } from "react";

/** There is none where a page is rendered ahead of time. */
const query = globalThis.window?.matchMedia("(prefers-reduced-motion: reduce)");

function subscribe(listener: () => void) {
  query?.addEventListener("change", listener);
  return () => query?.removeEventListener("change", listener);
}

const isReduced = () => query?.matches ?? false;
const notReduced = () => false;

/** Asks the browser itself: the animation library's own hook would bring that library to the start. */
export const useReducedMotion = (): boolean =>
  useSyncExternalStore(subscribe, isReduced, notReduced);

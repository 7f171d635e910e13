import { type ComponentRef, useLayoutEffect, useRef } from "react";
import type { View } from "react-native";
import type { UseGrowsLater } from "./use-grows-later.ts";

export type * from "./use-grows-later.ts";

/** By row: a message may hold several pictures. */
const placeholders = new WeakMap<HTMLElement, number>();

function count(row: HTMLElement, change: 1 | -1) {
  const waiting = (placeholders.get(row) ?? 0) + change;
  placeholders.set(row, waiting);
  row.style.overflowAnchor = waiting > 0 ? "none" : "";
}

/** Whether something in this row will soon be taller. */
export const growsLater = (row: Element): boolean =>
  row instanceof HTMLElement && (placeholders.get(row) ?? 0) > 0;

/**
 * A browser holds the first row in view in its place. One that grows would push the others down, and
 * at the moment when something in it gets another width, nothing is held at all.
 */
export const useGrowsLater: UseGrowsLater = (isWaiting) => {
  const view = useRef<ComponentRef<typeof View>>(null);
  useLayoutEffect(() => {
    const element: unknown = view.current;
    const row = element instanceof Element ? element.closest("[role=log] > * > *") : null;
    if (!isWaiting || !(row instanceof HTMLElement)) return undefined;
    count(row, 1);
    // The row stays out until it has been laid out at its new height.
    return () => void requestAnimationFrame(() => requestAnimationFrame(() => count(row, -1)));
  }, [isWaiting]);
  return view;
};

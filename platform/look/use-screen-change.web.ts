import { type ComponentRef, useLayoutEffect, useRef } from "react";
import type { View } from "react-native";
import { wideWindow } from "./overlay-look.ts";
import type * as Phone from "./use-screen-change.ts";

const query = globalThis.window?.matchMedia(
  `(width < ${wideWindow}px) and (prefers-reduced-motion: no-preference)`,
);

/** A swipe back: the browser has moved the screens itself, and the app follows a little later. */
let lastSwipe = -Infinity;
const SWIPE_MS = 500;
globalThis.window?.addEventListener("popstate", (event) => {
  if (event.hasUAVisualTransition) lastSwipe = performance.now();
});

const fades = () => query?.matches && performance.now() - lastSwipe > SWIPE_MS;

export const useScreenChange: typeof Phone.useScreenChange = (isOpen) => {
  const screen = useRef<ComponentRef<typeof View>>(null);
  useLayoutEffect(() => {
    const element: unknown = screen.current;
    if (!isOpen || !(element instanceof HTMLElement)) return undefined;
    const stack = element.closest("main > *");
    // The next screen takes its place in the same moment, and presses from then on.
    return () => {
      if (fades()) stack?.animate({ opacity: [0.2, 1] }, 150);
    };
  }, [isOpen]);
  return screen;
};

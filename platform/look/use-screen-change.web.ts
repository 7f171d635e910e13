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
    const main = element.closest("main");
    const page = element.closest<HTMLElement>("main > * > *");
    // The next screen takes its place in the same moment, and presses from then on.
    return () => {
      if (main && page && fades()) liftVeil(main, page.style.backgroundColor);
    };
  }, [isOpen]);
  return screen;
};

/** A screen within another closes with it, and two veils would hide the next one. */
let lastVeil: Element | undefined;

/** Where the screens themselves fade, Chromium may leave a page that takes no press any more. */
function liftVeil(main: Element, backgroundColor: string) {
  lastVeil?.remove();
  const veil = document.createElement("div");
  lastVeil = veil;
  Object.assign(veil.style, { position: "absolute", inset: 0, backgroundColor });
  veil.style.pointerEvents = "none";
  main.append(veil);
  veil.animate({ opacity: [0.8, 0] }, 150).addEventListener("finish", () => veil.remove());
}

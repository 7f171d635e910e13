import { useEffect, useRef } from "react";

export type * from "./use-open-screen.ts";

const appName = globalThis.document?.title ?? "";
let isFirstScreen = true;

/** What names the screen in the browser's tab and history also names its main part to screen readers. */
export function useOpenScreen(title: string | undefined, isOpen: boolean): void {
  const lastFocus = useRef<HTMLElement>(null);

  useEffect(() => {
    if (!isOpen || title === undefined) return;
    const unread = /^\(\d+\) /.exec(document.title)?.[0] ?? "";
    document.title = unread + (title && title !== appName ? `${title} – ${appName}` : appName);
    mainPart()?.setAttribute("aria-label", title || appName);
  }, [title, isOpen]);

  useEffect(() => {
    if (!isOpen) return undefined;
    // A page that has just been loaded is read from its top.
    if (!isFirstScreen) bringFocus(asDrawnNow(lastFocus.current));
    isFirstScreen = false;
    const remember = ({ target }: FocusEvent) => {
      if (target instanceof HTMLElement) lastFocus.current = target;
    };
    document.addEventListener("focusin", remember);
    return () => document.removeEventListener("focusin", remember);
  }, [isOpen]);
}

const mainPart = () => document.querySelector<HTMLElement>("main");

/** A row may have been drawn anew behind the other screen. */
const asDrawnNow = (element: HTMLElement | null) =>
  element?.isConnected || !element?.id ? element : document.getElementById(element.id);

/** Back to where it was; on a new screen to its start, so that a screen reader says where it is. */
function bringFocus(last: HTMLElement | null) {
  if (last && !isFocusLost()) return;
  last?.focus({ preventScroll: true });
  const main = mainPart();
  if (!main || (!isFocusLost() && (last || main.contains(document.activeElement)))) return;
  main.tabIndex = -1;
  main.focus({ preventScroll: true });
  main.addEventListener("blur", () => main.removeAttribute("tabindex"), { once: true });
}

/** What had the focus may lie on the screen that has just been covered. */
function isFocusLost() {
  const focused = document.activeElement;
  return !focused?.checkVisibility() || focused === document.body || focused === mainPart();
}

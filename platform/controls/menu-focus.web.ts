import type { KeyboardEvent } from "react";
import { isTyping } from "../input/typing.web.ts";

const margin = 8;

export const entriesOf = (menu: HTMLElement) => [
  ...menu.querySelectorAll<HTMLElement>(
    ":is([role^=menuitem], [role=button]):not([aria-disabled=true])",
  ),
];

/** Arrows, Home and End move through a menu; a letter goes to the next entry that begins with it. */
export function moveFocus(event: KeyboardEvent<HTMLElement>) {
  if (isTyping()) return; // in a menu that asks for a name
  const entries = entriesOf(event.currentTarget);
  const focused = entries.findIndex((entry) => entry === document.activeElement);
  const next = nextEntry(event.key, entries, focused);
  if (!next) return;
  event.preventDefault();
  next.focus();
}

function nextEntry(key: string, entries: HTMLElement[], focused: number) {
  switch (key) {
    case "ArrowDown":
      return entries[(focused + 1) % entries.length];
    case "ArrowUp":
      return entries.at(focused < 1 ? -1 : focused - 1);
    case "Home":
      return entries[0];
    case "End":
      return entries.at(-1);
    default:
  }
  if (key.length !== 1 || key === " ") return undefined;
  const after = [...entries.slice(focused + 1), ...entries.slice(0, focused + 1)];
  return after.find((entry) => entry.textContent.toLowerCase().startsWith(key.toLowerCase()));
}

/** Below the anchor, or above it for want of room. */
export function placeBeside(anchor: HTMLElement, menu: HTMLElement) {
  const { top, bottom, left, right } = anchor.getBoundingClientRect();
  // The menu is still growing into its place, which its rectangle would show.
  const { offsetWidth: width, offsetHeight: height } = menu;
  const flush = startsAtLeft(anchor, width) || right - width < margin ? left : right - width;
  const fitsBelow = bottom + height + margin <= innerHeight;
  menu.style.left = `${Math.max(margin, Math.min(flush, innerWidth - width - margin))}px`;
  menu.style.top = `${fitsBelow ? bottom + 4 : Math.max(margin, top - height - 4)}px`;
}

/** A row's menu is flush with the row's end; that of a button opens towards the screen's middle. */
function startsAtLeft(anchor: HTMLElement, menuWidth: number): boolean {
  const { left, right } = anchor.getBoundingClientRect();
  const screen = anchor.closest("main")?.getBoundingClientRect();
  if (screen && right - left < menuWidth) return left + right < screen.left + screen.right;
  return getComputedStyle(anchor).direction === "rtl";
}

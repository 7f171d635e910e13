import { watch } from "./standing.ts";

/** Unlike what is disabled, it keeps the focus. */
export function showResting(button: Element, isResting: boolean) {
  if (button.matches(":disabled")) return;
  if (isResting) button.setAttribute("aria-disabled", "true");
  else button.removeAttribute("aria-disabled");
}

/** A `ref` for a button that asks `takes` about each press. */
export function guard(button: unknown): void {
  if (button instanceof Element) watch(button, (isResting) => showResting(button, isResting));
}

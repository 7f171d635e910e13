/** Whoever presses a key again so soon hasn't seen where the focus is by now. */
const UNSEEN_MS = 400;

const controls =
  "button, a[href], input, textarea, select, [role=link], [role=switch], [role=checkbox], [role=radio], [role=tab], [role=option], [role^=menuitem], dialog";

let first: { control: Element | null; name: string; keyAt: number } | undefined;

/**
 * The second half of a double press belongs to what the first half has hit. Where something else stands
 * there by now, or has the focus, it counts for nothing.
 */
export function ignoreSecondHalf(event: MouseEvent | KeyboardEvent): void {
  const isKey = event instanceof KeyboardEvent;
  if (!isKey && event.detail === 0) return; // a key's own click, or a screen reader's
  const keyAt = isKey ? event.timeStamp : -Infinity; // a busy page hears of it later
  const isSecond = isKey ? first && keyAt - first.keyAt < UNSEEN_MS : event.detail > 1;
  const control = event.target instanceof Element ? event.target.closest(controls) : null;
  const name = control?.getAttribute("aria-label") ?? control?.textContent ?? "";
  if (isKey && event.key !== "Enter" && event.key !== " ") first = undefined;
  else if (!first || !isSecond || (control === first.control && name === first.name)) {
    first = { control, name, keyAt };
  } else {
    first.keyAt = keyAt;
    event.preventDefault();
    event.stopImmediatePropagation();
  }
}

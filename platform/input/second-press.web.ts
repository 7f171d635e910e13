import { NEAR, UNSEEN_MS } from "./second-half.ts";

const controls =
  "button, a[href], input, textarea, select, [role=link], [role=switch], [role=checkbox], [role=radio], [role=tab], [role=option], [role^=menuitem], dialog";

/** How a press begins. A pointer's click only comes when it is lifted. */
type Beginning = PointerEvent | KeyboardEvent;

/** What the first half has hit, and how the press began that came last. */
let first: { control: Element | null; name: string; last: Beginning } | undefined;
let pointerDown: PointerEvent | undefined;

export const notePointerDown = (event: PointerEvent): void => void (pointerDown = event);

function isSecondHalf(press: Beginning, last: Beginning, clicks: number): boolean {
  const isSoon = press.timeStamp - last.timeStamp < UNSEEN_MS; // a busy page hears of it later
  if (press instanceof KeyboardEvent) {
    return last instanceof KeyboardEvent && (isSoon || press.repeat);
  }
  if (last instanceof KeyboardEvent || !isSoon) return false;
  // Browsers count the clicks of a mouse, but Safari on iPhones takes each tap for a first one.
  if (press.pointerType === "mouse") return clicks > 1;
  return Math.hypot(press.clientX - last.clientX, press.clientY - last.clientY) < NEAR;
}

/**
 * The second half of a double press belongs to what the first half has hit. Where something else stands
 * there by now, or has the focus, or the same control has another name, it counts for nothing.
 */
export function ignoreSecondHalf(event: MouseEvent | KeyboardEvent): void {
  const isKey = event instanceof KeyboardEvent;
  if (isKey && event.key !== "Enter" && event.key !== " ") {
    first = undefined;
    return;
  }
  const press = isKey ? event : pointerDown;
  // A key's own click has no detail, nor has a screen reader's.
  if (!press || (!isKey && event.detail === 0)) return;
  const control = event.target instanceof Element ? event.target.closest(controls) : null;
  const name = control?.getAttribute("aria-label") ?? control?.textContent ?? "";
  const isSame = control === first?.control && name === first.name;
  if (first && !isSame && isSecondHalf(press, first.last, event.detail)) {
    first.last = press;
    event.preventDefault(); // the focus would go along with "mousedown" already
    event.stopImmediatePropagation();
  } else if (event.type !== "mousedown") {
    first = { control, name, last: press };
  }
}

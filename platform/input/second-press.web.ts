/** Whoever presses again so soon hasn't seen what is there by now. */
const UNSEEN_MS = 400;
/** No system lets the halves of a double click be further apart. */
const DOUBLE_CLICK_MS = 1000;
/** The same for the taps of a double tap, in pixels. */
const DOUBLE_TAP_REACH = 40;

const controls =
  "button, a[href], input, textarea, select, [role=link], [role=switch], [role=checkbox], [role=radio], [role=tab], [role=option], [role^=menuitem], dialog";

type Press = MouseEvent | KeyboardEvent;

/** What the first half has hit, and the press that came last. */
let first: { control: Element | null; name: string; last: Press } | undefined;

function isSecondHalf(press: Press, last: Press): boolean {
  const ms = press.timeStamp - last.timeStamp; // a busy page hears of it later
  if (press instanceof KeyboardEvent) {
    return last instanceof KeyboardEvent && (press.repeat || ms < UNSEEN_MS);
  }
  if (last instanceof KeyboardEvent) return false;
  // Browsers count also when the element was replaced meanwhile, and on a Mac a click that the page never
  // got, since it brought the window to the front.
  if (press.detail > 1) return ms < DOUBLE_CLICK_MS;
  // Safari on iPhones takes each tap for a first one.
  const isMouse = press instanceof PointerEvent && press.pointerType === "mouse";
  const way = Math.hypot(press.clientX - last.clientX, press.clientY - last.clientY);
  return !isMouse && ms < UNSEEN_MS && way < DOUBLE_TAP_REACH;
}

/**
 * The second half of a double press belongs to what the first half has hit. Where something else stands
 * there by now, or has the focus, or the same control has another name, it counts for nothing.
 */
export function ignoreSecondHalf(press: Press): void {
  const isKey = press instanceof KeyboardEvent;
  if (isKey && press.key !== "Enter" && press.key !== " ") {
    first = undefined;
    return;
  }
  // A key's own click has no detail, nor has a screen reader's. Of a second half, the focus would go
  // along with "mousedown" already.
  if (!isKey && press.detail < (press.type === "mousedown" ? 2 : 1)) return;
  const control = press.target instanceof Element ? press.target.closest(controls) : null;
  const name = control?.getAttribute("aria-label") ?? control?.textContent ?? "";
  const isSame = control === first?.control && name === first.name;
  if (first && !isSame && isSecondHalf(press, first.last)) {
    first.last = press;
    press.preventDefault();
    press.stopImmediatePropagation();
  } else {
    first = { control, name, last: press };
  }
}

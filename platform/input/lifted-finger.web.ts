const overlay = "[aria-modal=true], dialog, [popover]";

/**
 * A long press opens its menu under the finger. A browser makes a click of the finger's release and
 * gives it to whatever lies there by then, which would choose an entry or close the menu again.
 */
export function ignoreLiftedFinger(event: TouchEvent) {
  const [touch] = event.changedTouches;
  const below = touch && document.elementFromPoint(touch.clientX, touch.clientY)?.closest(overlay);
  const beganThere = event.target instanceof Node && below?.contains(event.target);
  if (below && !beganThere && event.cancelable) event.preventDefault();
}

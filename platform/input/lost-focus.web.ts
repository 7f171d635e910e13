/**
 * When the control that has the focus goes, the browser drops the focus to the top of the page, and
 * whoever uses keys or a screen reader starts anew. Here it goes on to what stands where the control
 * was: to the same row at its new place, to the field beside it, or to the next control.
 */

/** What had the focus, and what stood around it. */
interface Place {
  element: HTMLElement;
  layer: Element | null;
  around: { parent: Element; before: Element | null }[];
}

/** The last place in the page, and in each dialog that was opened from there. */
let places: Place[] = [];
let patience: ReturnType<typeof setTimeout> | undefined;

/** Whoever closes a dialog or leaves a screen moves the focus themselves, and comes first. */
const LET_OTHERS_MS = 100;
/** A button is disabled also while it works, and then takes the focus back: see `busy-button.ts`. */
const LET_IT_WORK_MS = 1000;

const layerOf = (element: Element) => element.closest("[aria-modal], dialog");

function placeOf(element: HTMLElement): Place {
  const around: Place["around"] = [];
  for (let child: Element = element; child.parentElement; child = child.parentElement) {
    around.push({ parent: child.parentElement, before: child.previousElementSibling });
  }
  return { element, layer: layerOf(element), around };
}

let watch: MutationObserver | undefined;

function look() {
  const element = places.at(-1)?.element;
  if (element?.isConnected && !element.matches(":disabled")) return;
  watch?.disconnect();
  clearTimeout(patience);
  patience = setTimeout(recover, element?.isConnected ? LET_IT_WORK_MS : LET_OTHERS_MS);
}

function follow(target: unknown) {
  if (!(target instanceof HTMLElement) || target === document.body) return;
  clearTimeout(patience);
  const place = placeOf(target);
  const known = places.findIndex(({ layer }) => layer === place.layer);
  places = [...(known < 0 ? places : places.slice(0, known)), place];
  watch?.disconnect();
  watch = new MutationObserver(look);
  watch.observe(target, { attributeFilter: ["disabled"] });
  // Only what holds the control can take it away: the rest of the page may change unwatched.
  for (const { parent } of place.around) watch.observe(parent, { childList: true });
}

function recover() {
  if (document.activeElement !== document.body) return;
  const open = places.findLast(({ layer }) => !layer || layer.isConnected);
  if (open) heirOf(open)?.focus({ preventScroll: true });
}

function heirOf({ element, around }: Place): HTMLElement | undefined {
  const moved = element.id ? document.getElementById(element.id) : element;
  if (moved && takesFocus(moved)) return moved;
  for (const { parent, before } of around) {
    if (parent === document.body) return undefined;
    const controls = parent.isConnected ? controlsIn(parent) : [];
    const field = controls.find((control) => control.matches("input, textarea"));
    const next = controls.find((control) => !before?.isConnected || follows(before, control));
    if (controls.length > 0) return field ?? next ?? controls.at(-1);
  }
  return undefined;
}

const follows = (before: Element, control: Element) =>
  !before.contains(control) &&
  (before.compareDocumentPosition(control) & Node.DOCUMENT_POSITION_FOLLOWING) !== 0;

const controlsIn = (parent: Element) =>
  [
    ...parent.querySelectorAll<HTMLElement>("button, a[href], input, textarea, [tabindex='0']"),
  ].filter(takesFocus);

const takesFocus = (element: HTMLElement) =>
  element.isConnected &&
  element.tabIndex >= 0 &&
  !element.matches(":disabled, [aria-disabled=true]") &&
  element.closest("[inert], [aria-hidden=true]") === null &&
  element.checkVisibility({ visibilityProperty: true });

document.addEventListener("focusin", ({ target }) => follow(target));
follow(document.activeElement);

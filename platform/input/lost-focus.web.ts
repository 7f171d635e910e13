import { textField } from "./text-field.web.ts";

/**
 * When the control that has the focus goes, the browser drops the focus to the top of the page, and
 * whoever uses keys or a screen reader starts anew. Here it goes on to what stands where the control
 * was: to the same row at its new place, to the field beside it, or to the next control.
 */

/** What had the focus, and what stood around it. */
interface Place {
  element: HTMLElement;
  layer: Element | null;
  around: { parent: Element; before: Element | null; after: Element | null }[];
}

/** The last place in the page, and in each dialog that was opened from there. */
let places: Place[] = [];
let patience: ReturnType<typeof setTimeout> | undefined;

/** Whoever closes a dialog or leaves a screen moves the focus themselves, and comes first. */
const LET_OTHERS_MS = 100;
/** For a disabled button that doesn't tell whether it works. */
const LET_IT_WORK_MS = 5000;

const layerOf = (element: Element) => element.closest("[aria-modal], dialog");

function placeOf(element: HTMLElement): Place {
  const around: Place["around"] = [];
  for (let child: Element = element; child.parentElement; child = child.parentElement) {
    const {
      parentElement: parent,
      previousElementSibling: before,
      nextElementSibling: after,
    } = child;
    around.push({ parent, before, after });
  }
  return { element, layer: layerOf(element), around };
}

let watch: MutationObserver | undefined;

/** Only what holds the control can take it away: the rest of the page may change unwatched. */
function watchAround({ around }: Place) {
  for (const { parent } of around) watch?.observe(parent, { childList: true });
}

function look(changes: MutationRecord[]) {
  const place = places.at(-1);
  const element = place?.element;
  const isThere = element?.isConnected;
  if (isThere && !element.matches(":disabled")) return;
  const hasNewText = changes.some(
    ({ type, target }) => type !== "attributes" && element?.contains(target),
  );
  const isNew = changes.some(({ type }) => type === "attributes");
  // It says "Saving…" now, and something else when it is done: then `busy-button.web.ts` comes first.
  // Or something changed around it.
  if (isThere && hasNewText === isNew) return;
  clearTimeout(patience);
  watch?.disconnect();
  if (place && isThere) watchAround(place); // its row may go before it can be pressed again
  patience = setTimeout(recover, isThere && isNew ? LET_IT_WORK_MS : LET_OTHERS_MS);
}

function follow(target: unknown) {
  if (!(target instanceof HTMLElement) || target === document.body) return;
  clearTimeout(patience);
  const place = placeOf(target);
  const known = places.findIndex(({ layer }) => layer === place.layer);
  places = [...(known < 0 ? places : places.slice(0, known)), place];
  watch?.disconnect();
  watch = new MutationObserver(look);
  const isButton = target instanceof HTMLButtonElement;
  const text = { childList: true, characterData: true, subtree: true };
  watch.observe(target, { attributeFilter: ["disabled"], ...(isButton && text) });
  watchAround(place);
}

function recover() {
  if (document.activeElement !== document.body) return;
  const open = places.findLast(({ layer }) => !layer || layer.isConnected);
  if (open) heirOf(open)?.focus({ preventScroll: true });
}

function heirOf({ element, around }: Place): HTMLElement | undefined {
  const moved = element.id ? document.getElementById(element.id) : element;
  if (moved && takesFocus(moved)) return moved;
  for (const { parent, before, after } of around) {
    if (parent === document.body) return undefined;
    const controls = parent.isConnected ? controlsIn(parent) : [];
    const field = controls.find(isFieldOfScreen);
    // Others may have come in before the one that followed, as older messages do.
    const next = controls.find((control) =>
      after?.isConnected
        ? after.contains(control) || follows(after, control)
        : !before?.isConnected || follows(before, control),
    );
    if (controls.length > 0) return field ?? next ?? controls.at(-1);
  }
  return undefined;
}

const follows = (before: Element, control: Element) =>
  !before.contains(control) &&
  (before.compareDocumentPosition(control) & Node.DOCUMENT_POSITION_FOLLOWING) !== 0;

/** The field of a question in a chat belongs to that question alone. */
const isFieldOfScreen = (control: HTMLElement) =>
  control.matches("input, textarea") && control.closest("article") === null;

const message = "article[aria-labelledby]";
const stops = `button, a[href], input, textarea, [tabindex="0"], ${message}`;

const controlsIn = (parent: Element) =>
  [...parent.querySelectorAll<HTMLElement>(stops)].filter(takesFocus);

const takesFocus = (element: HTMLElement) =>
  element.isConnected &&
  // A phone would bring up its keyboard.
  (textField.hasKeyboard() || !element.matches("input, textarea")) &&
  (element.tabIndex >= 0 || element.matches(message)) &&
  !element.matches(":disabled, [aria-disabled=true]") &&
  element.closest("[inert], [aria-hidden=true]") === null &&
  element.checkVisibility({ visibilityProperty: true });

document.addEventListener("focusin", ({ target }) => follow(target));
follow(document.activeElement);

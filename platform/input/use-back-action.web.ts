import { useEffect } from "react";
import { isComposing } from "./text-field.web.ts";
import { isTyping, stopTyping } from "./typing.web.ts";
import { useBrowserBack } from "./use-browser-back.web.ts";

export type * from "./use-back-action.ts";

/** In a page that is the Escape key, and the browser's own Back. */
export function useBackAction(stepBack: (() => void) | undefined): void {
  useEscapeKey(stepBack, true);
  useBrowserBack(stepBack);
}

/** Comes after all steps within the screen. */
export const useEscape = (leave: (() => void) | undefined): void => useEscapeKey(leave, false);

/** Their text may look unchanged, because it was typed on an earlier visit. */
const refusedForms = new Set<object>();

export function useRefusedText(isReturned: boolean): void {
  useEffect(() => {
    if (!isReturned) return undefined;
    const form = {};
    refusedForms.add(form);
    return () => void refusedForms.delete(form);
  }, [isReturned]);
}

/** What stood in each field when it first had the focus. */
const textsBefore = new WeakMap<EventTarget, string>();

document.addEventListener("focusin", ({ target }) => {
  if (!(target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement)) return;
  if (!textsBefore.has(target)) textsBefore.set(target, target.value);
});

/**
 * What was typed would go with the dialog or the screen: so the key first takes the focus out of a
 * form that was changed. False when there is nothing to lose.
 */
function leaveChangedForm(): boolean {
  const form = document.activeElement?.closest("[aria-modal]") ?? document;
  if (form === document && refusedForms.size > 0) {
    refusedForms.clear();
    stopTyping();
    return true;
  }
  const isChanged = [...form.querySelectorAll<HTMLInputElement>("input, textarea")].some(
    (field) => field.value !== (textsBefore.get(field) ?? field.value) && field.checkVisibility(),
  );
  if (!isTyping() || !isChanged) return false;
  stopTyping();
  return true;
}

// An Escape that gives up a word in the making, as in Japanese, is for the keyboard alone. By its
// release, the word may be gone already.
let wasComposing = false;
window.addEventListener("keydown", (event) => (wasComposing = isComposing(event)), true);
window.addEventListener(
  "keyup",
  (event) => {
    if (event.key === "Escape" && wasComposing) event.stopImmediatePropagation();
  },
  true,
);

// A `Modal` closes as soon as the document hears of the key. This listener was there before any of them.
document.addEventListener("keyup", (event) => {
  const isInModal = document.activeElement?.closest("[aria-modal]");
  if (event.key === "Escape" && isInModal && leaveChangedForm()) event.stopImmediatePropagation();
});

function useEscapeKey(act: (() => void) | undefined, isFirst: boolean) {
  useEffect(() => {
    if (!act) return undefined;
    // Whatever lies on top of the screen closes first, and keeps the release of the key to itself.
    const onRelease = (event: KeyboardEvent) => {
      if (event.key !== "Escape") return;
      // A `Modal` that is still fading in doesn't take the key yet.
      if (document.querySelector("[aria-modal]")) return;
      event.stopImmediatePropagation();
      if (!leaveChangedForm()) act();
    };
    window.addEventListener("keyup", onRelease, { capture: isFirst });
    return () => window.removeEventListener("keyup", onRelease, { capture: isFirst });
  }, [act, isFirst]);
}

import { useEffect } from "react";
import { leaveFilledForm } from "./typing.web.ts";

export type * from "./use-back-action.ts";

/** In a page that is the Escape key. The browser's own Back can't be held up. */
export const useBackAction = (stepBack: (() => void) | undefined): void =>
  useEscapeKey(stepBack, true);

/** Comes after all steps within the screen. */
export const useEscape = (leave: (() => void) | undefined): void => useEscapeKey(leave, false);

// A `Modal` closes as soon as the document hears of the key. This listener was there before any of them.
document.addEventListener("keyup", (event) => {
  const isInModal = document.activeElement?.closest("[aria-modal]");
  if (event.key === "Escape" && isInModal && leaveFilledForm()) event.stopImmediatePropagation();
});

function useEscapeKey(act: (() => void) | undefined, isFirst: boolean) {
  useEffect(() => {
    if (!act) return undefined;
    // Whatever lies on top of the screen closes first, and keeps the release of the key to itself.
    const onRelease = (event: KeyboardEvent) => {
      if (event.key !== "Escape" || event.isComposing) return;
      // A `Modal` that is still fading in doesn't take the key yet.
      if (document.querySelector("[aria-modal]")) return;
      event.stopImmediatePropagation();
      if (!leaveFilledForm()) act();
    };
    window.addEventListener("keyup", onRelease, { capture: isFirst });
    return () => window.removeEventListener("keyup", onRelease, { capture: isFirst });
  }, [act, isFirst]);
}

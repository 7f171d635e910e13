import { useEffect } from "react";

/** In a page that is the Escape key. The browser's own Back can't be held up. */
export function useBackAction(stepBack: (() => void) | undefined): void {
  useEffect(() => {
    if (!stepBack) return undefined;
    const onRelease = (event: KeyboardEvent) => {
      if (event.key !== "Escape" || event.isComposing) return;
      if (document.querySelector("[aria-modal]")) return; // a dialog on top closes first
      event.stopPropagation(); // `useEscape` would close the screen
      stepBack();
    };
    window.addEventListener("keyup", onRelease, { capture: true });
    return () => window.removeEventListener("keyup", onRelease, { capture: true });
  }, [stepBack]);
}

import { useEffect } from "react";

/** In a page that is the Escape key. The browser's own Back can't be held up. */
export function useBackAction(stepBack: (() => void) | undefined): void {
  useEffect(() => {
    if (!stepBack) return undefined;
    const onRelease = (event: KeyboardEvent) => {
      if (event.key !== "Escape" || event.isComposing) return;
      event.stopPropagation(); // `useEscape` would close the screen
      stepBack();
    };
    window.addEventListener("keyup", onRelease, { capture: true });
    return () => window.removeEventListener("keyup", onRelease, { capture: true });
  }, [stepBack]);
}

import { useEffect } from "react";

export type * from "./use-escape.ts";

export function useEscape(leave: (() => void) | undefined): void {
  useEffect(() => {
    if (!leave) return undefined;
    // Whatever lies on top of the screen closes first, and keeps the release of the key to itself.
    const onRelease = ({ key, isComposing }: KeyboardEvent) => {
      // A `Modal` that is still fading in doesn't take the key yet.
      if (key === "Escape" && !isComposing && !document.querySelector("[aria-modal]")) leave();
    };
    window.addEventListener("keyup", onRelease);
    return () => window.removeEventListener("keyup", onRelease);
  }, [leave]);
}

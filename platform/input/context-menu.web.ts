import type { MouseEvent } from "react";

export const contextMenu = (open: () => void): object => ({
  onContextMenu(event: MouseEvent) {
    // The gesture library prevents the default of every such event, so that alone says nothing.
    const { nativeEvent } = event;
    const isFinger =
      nativeEvent instanceof PointerEvent && /touch|pen/.test(nativeEvent.pointerType);
    if (isFinger && event.defaultPrevented) return; // its long press has been dealt with
    event.preventDefault();
    open();
  },
});

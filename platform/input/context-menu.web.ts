import type { MouseEvent } from "react";

export const contextMenu = (open: () => void): object => ({
  onContextMenu(event: MouseEvent) {
    if (event.defaultPrevented) return; // a finger's long press, which has been dealt with
    event.preventDefault();
    open();
  },
});

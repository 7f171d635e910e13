import type { KeyboardEvent } from "react";

export const enterKey = (press: () => void): object => ({
  onKeyDown(event: KeyboardEvent) {
    if (event.key !== "Enter") return;
    event.stopPropagation(); // what it stands in may be pressed by that key too
    press();
  },
});

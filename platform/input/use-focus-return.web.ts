import { useEffect, useState } from "react";
import { focusedElement } from "./busy-button.web.ts";

/**
 * react-native-web's Modal remembers the focus only after a field inside it has taken it, and then
 * has nothing to give it back to.
 */
export function useFocusReturn() {
  const [opener] = useState(focusedElement);
  useEffect(
    () => () => {
      if (opener instanceof HTMLElement) opener.focus({ preventScroll: true });
    },
    [opener],
  );
}

import { useEffect, useState } from "react";

/**
 * react-native-web's Modal remembers the focus only after a field inside it has taken it, and then
 * has nothing to give it back to.
 */
export function useFocusReturn() {
  const [opener] = useState(() => document.activeElement);
  useEffect(
    () => () => {
      if (opener instanceof HTMLElement) opener.focus({ preventScroll: true });
    },
    [opener],
  );
}

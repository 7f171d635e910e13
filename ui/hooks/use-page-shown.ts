import { useEffect, useState } from "react";

const PATIENCE_MS = 1000;

/**
 * Holds a page back until all that it is made of has arrived, for a second at the most: rows that
 * came in later would push others away from under the finger. Once shown, it stays.
 */
export function usePageShown(hasArrived: boolean): boolean {
  const [isShown, setShown] = useState(hasArrived);
  if (hasArrived && !isShown) setShown(true);
  useEffect(() => {
    const timer = setTimeout(() => setShown(true), PATIENCE_MS);
    return () => clearTimeout(timer);
  }, []);
  return isShown || hasArrived;
}

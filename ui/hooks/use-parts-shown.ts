import { useEffect, useState } from "react";

const PATIENCE_MS = 1000;

/**
 * How many parts of a page to show, from the top. Rows that came in later would push others away from
 * under the finger. So the page is held back until all that decides about its rows has arrived; after
 * a second it ends above the first part that still waits. What has been shown stays.
 */
export function usePartsShown(hasArrived: readonly boolean[]): number {
  const [isOverdue, setOverdue] = useState(false);
  const [lastShown, setLastShown] = useState(0);
  useEffect(() => {
    const timer = setTimeout(() => setOverdue(true), PATIENCE_MS);
    return () => clearTimeout(timer);
  }, []);
  const missing = hasArrived.indexOf(false);
  const ready = missing === -1 ? hasArrived.length : missing;
  const shown = missing === -1 || isOverdue ? Math.max(ready, lastShown) : lastShown;
  if (shown !== lastShown) setLastShown(shown);
  return shown;
}

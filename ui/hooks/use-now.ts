import { useEffect, useState } from "react";
import { useAppForeground } from "./foreground.ts";

/** The time, for ages on screen. A render that reads the clock itself is memoized and stands still. */
export function useNow(intervalMs: number): number {
  const isForeground = useAppForeground();
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    if (!isForeground) return undefined;
    const renew = () => setNow(Date.now());
    renew();
    const timer = setInterval(renew, intervalMs);
    return () => clearInterval(timer);
  }, [isForeground, intervalMs]);
  return now;
}

import { useDeferredValue, useEffect, useState } from "react";
import { useAppForeground } from "#ui/overlays/foreground.ts";

/** The local midnight that began today, or one some days later. */
const midnight = (daysFromNow = 0) => new Date().setHours(24 * daysFromNow, 0, 0, 0);

/**
 * Moves on at midnight while the inbox can be seen, and when it is looked at again. It is null in the
 * first render, whose rows go without their times: the first `Intl.DateTimeFormat` is slow to make.
 */
export function useInboxDay(isFocused: boolean): number | null {
  const isSeen = useAppForeground() && isFocused;
  const [day, setDay] = useState(() => midnight());
  useEffect(() => {
    if (!isSeen) return undefined;
    let timer: ReturnType<typeof setTimeout>;
    function renew() {
      setDay(midnight());
      timer = setTimeout(renew, midnight(1) - Date.now());
    }
    renew();
    return () => clearTimeout(timer);
  }, [isSeen]);
  return useDeferredValue<number | null>(day, null);
}

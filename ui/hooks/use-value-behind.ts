import { startTransition, useEffect, useState } from "react";

/**
 * The value itself while the screen is shown. Behind another one a change is drawn bit by bit, after
 * all that is more urgent. `useDeferredValue` alone won't do: whoever leaves a screen that it hasn't
 * caught up with would send that back to what it showed before.
 */
export function useValueBehind<Value extends object>(value: Value, isShown: boolean): Value {
  const [drawn, setDrawn] = useState(value);
  if (isShown && drawn !== value) setDrawn(value);
  useEffect(() => {
    if (!isShown) startTransition(() => setDrawn(value));
  }, [value, isShown]);
  return drawn;
}

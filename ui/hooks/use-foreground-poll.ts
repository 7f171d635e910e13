import { useEffect, useRef } from "react";
import { useAppForeground } from "./foreground.ts";
import { useLatest } from "./use-latest.ts";

/**
 * Runs at once and then again and again, with a pause after each run, while it is enabled and the app
 * can be seen. Without an interval it runs only once each time. A run that gives false ends it until it
 * is enabled anew. Another `subject` begins anew at once.
 */
export function useForegroundPoll(
  run: () => Promise<unknown>,
  intervalMs: number | undefined,
  isEnabled: boolean,
  subject: string | number = "",
): void {
  const isArmed = useAppForeground() && isEnabled;
  const latestRun = useLatest(run);
  /** Outlives a pause: whoever comes back meanwhile waits for it, instead of asking twice. */
  const inFlight = useRef<{ subject: string | number; result: Promise<unknown> }>(undefined);

  useEffect(() => {
    if (!isArmed) return undefined;
    let isOver = false;
    let timer: ReturnType<typeof setTimeout> | undefined;

    async function tick() {
      const earlier = inFlight.current?.subject === subject ? inFlight.current : undefined;
      const running = earlier ?? { subject, result: latestRun()() };
      inFlight.current = running;
      let result: unknown;
      try {
        result = await running.result;
      } finally {
        if (inFlight.current === running) inFlight.current = undefined;
        const isToGoOn = !isOver && result !== false && intervalMs !== undefined;
        if (isToGoOn) timer = setTimeout(() => void tick(), intervalMs);
      }
    }
    void tick();
    return () => {
      isOver = true;
      clearTimeout(timer);
    };
  }, [latestRun, isArmed, intervalMs, subject]);
}

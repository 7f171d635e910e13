import { useEffect, useRef } from "react";
import { useAppForeground } from "./foreground.ts";

/**
 * Runs at once and then again and again, with a pause after each run, while it is enabled and the app
 * can be seen. A run that gives false ends it until it is enabled anew or `attempt` changes.
 */
export function useForegroundPoll(
  run: () => Promise<unknown>,
  intervalMs: number,
  isEnabled: boolean,
  attempt = 0,
): void {
  const isArmed = useAppForeground() && isEnabled;
  const latestRun = useRef(run);
  /** Outlives a pause: whoever comes back meanwhile waits for it, instead of asking twice. */
  const inFlight = useRef<Promise<unknown>>(undefined);

  useEffect(() => {
    latestRun.current = run;
  }, [run]);

  useEffect(() => {
    if (!isArmed) return undefined;
    let isOver = false;
    let timer: ReturnType<typeof setTimeout> | undefined;

    async function tick() {
      const running = inFlight.current ?? latestRun.current();
      inFlight.current = running;
      let result: unknown;
      try {
        result = await running;
      } finally {
        if (inFlight.current === running) inFlight.current = undefined;
        if (!isOver && result !== false) timer = setTimeout(() => void tick(), intervalMs);
      }
    }
    void tick();
    return () => {
      isOver = true;
      clearTimeout(timer);
    };
  }, [isArmed, intervalMs, attempt]);
}

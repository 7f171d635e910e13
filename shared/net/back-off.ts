import { abortableDelay } from "./cancellation.ts";
import { retryDelayMs } from "./failures.ts";

const LONGEST_WAIT_MS = 5000;

/** For whoever connects again and again: waits longer each time, until something comes through. */
export function createBackOff(signal: AbortSignal, firstWaitMs: number) {
  let wait = firstWaitMs;
  return {
    /** Something has come through. */
    reset: () => void (wait = firstWaitMs),
    /** Longer if the server has asked for it. An abort ends the wait. */
    async wait(...failures: unknown[]): Promise<void> {
      const delay = Math.max(wait, ...failures.map((failure) => retryDelayMs(failure, wait)));
      wait = Math.min(wait * 2, LONGEST_WAIT_MS);
      await abortableDelay(delay, signal);
    },
  };
}

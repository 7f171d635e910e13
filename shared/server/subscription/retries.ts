import { abortableDelay, withAbort } from "../../net/cancellation.ts";
import { isRetryableError, retryDelayMs } from "../../net/failures.ts";

export const FIRST_BACK_OFF_MS = 250;
const MAX_BACK_OFF_MS = 5000;

export const doubled = (backOff: number) => Math.min(2 * backOff, MAX_BACK_OFF_MS);

export type Retries = ReturnType<typeof createRetries>;

/** The failures of one subscription. All its loops share them: the next wait obeys the server's hint. */
export function createRetries(giveUp: () => void) {
  let pending: unknown;

  function note(failure: unknown) {
    if (retryDelayMs(failure, 0) >= retryDelayMs(pending, 0)) pending = failure;
    if (!isRetryableError(failure)) giveUp();
  }

  async function noting<Value>(load: () => Promise<Value>) {
    try {
      return await load();
    } catch (failure) {
      note(failure);
      return undefined;
    }
  }

  return {
    note,
    /** Nothing when it fails or the signal aborts. A failure after the abort is still noted. */
    load<Value>(load: () => Promise<Value>, signal: AbortSignal): Promise<Value | undefined> {
      return withAbort(noting(load), signal).catch(() => undefined);
    },
    /** False when the signal cut the wait short. */
    async wait(backOff: number, signal: AbortSignal): Promise<boolean> {
      const delay = retryDelayMs(pending, backOff);
      pending = undefined;
      await abortableDelay(delay, signal);
      return !signal.aborted;
    },
  };
}

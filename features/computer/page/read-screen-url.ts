import { SCREEN_URL_TIMEOUT_MS } from "#shared/computer/node-operations.ts";
import { readScreenWithin } from "#shared/computer/screen-readiness.ts";
import { abortableDelay } from "#shared/net/cancellation.ts";
import { isRetryableError } from "#shared/net/failures.ts";

/** A computer that has just been booted or taken over may have no address yet. */
export const SCREEN_URL_OPEN_ATTEMPTS = 5;
export const SCREEN_URL_RETRY_DELAY_MS = 400;

export interface ScreenUrlReadOptions {
  attempts?: number;
  delayMs?: number;
  sleep?: (milliseconds: number) => Promise<void>;
  /** For all attempts and pauses together. */
  timeoutMs?: number;
  signal?: AbortSignal;
}

const isGivenUp = (error: unknown) =>
  error instanceof Error && error.message.startsWith("Screen request");

/** Asks until an answer has an address. Null when the last one had none. */
export async function readScreenUrl(
  read: (signal: AbortSignal) => Promise<{ url: string | null }>,
  options: ScreenUrlReadOptions = {},
): Promise<string | null> {
  const { attempts = 1, delayMs = SCREEN_URL_RETRY_DELAY_MS, sleep = abortableDelay } = options;
  const { timeoutMs = SCREEN_URL_TIMEOUT_MS, signal } = options;
  const deadline = Date.now() + timeoutMs;
  for (let attempt = 1; ; attempt += 1) {
    const isLast = attempt >= attempts;
    const left = deadline - Date.now();
    if (left <= 0) throw new Error("Screen request timed out");
    try {
      const { url } = await readScreenWithin(read, left, signal);
      if (url) return url;
      if (isLast) return null;
    } catch (error) {
      if (isLast || signal?.aborted || isGivenUp(error) || !isRetryableError(error)) throw error;
    }
    await sleep(delayMs);
  }
}

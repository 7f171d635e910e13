/*
 * Decides when a screen's address is fetched again and what the result means: how long to wait
 * between attempts, whether another attempt can help, and when to renew an address before it
 * expires. It starts no timers and fetches nothing itself. Times are in milliseconds, and the
 * caller passes in the present one.
 */
import type { ScreenConnection } from "#contract/computers/computer.ts";
import { isRecord } from "#contract/record.ts";
import { screenCapabilityExpiresAt } from "../../computer/screen-readiness.ts";
import { isRetryableError } from "../../net/failures.ts";

export const SCREEN_RECOVERY_MAX_ATTEMPTS = 5;
export const SCREEN_RECOVERY_BASE_DELAY_MS = 500;
export const SCREEN_RECOVERY_MAX_DELAY_MS = 8000;

/** The first attempt has the number 0. */
export function screenRecoveryDelayMs(
  attempt: number,
  { baseDelayMs = SCREEN_RECOVERY_BASE_DELAY_MS, maxDelayMs = SCREEN_RECOVERY_MAX_DELAY_MS } = {},
): number {
  // With the defaults, attempts 0 to 4 wait 500, 1000, 2000, 4000 and 8000 ms, and later ones stay
  // at 8000. A negative attempt counts as 0.
  return Math.min(maxDelayMs, baseDelayMs * 2 ** Math.max(0, Math.floor(attempt)));
}

/** What came of fetching a lost screen's address again. */
export function classifyScreenRefetch(outcome: {
  ok: boolean;
  url?: string | null;
  error?: unknown;
}): "ready" | "stopped" | "transient" | "fatal" {
  const { ok, url, error } = outcome;
  if (ok) return url ? "ready" : "stopped";
  // The code can make an error transient whose status alone would be fatal, such as a 404 with
  // COMPUTER_PAUSING.
  const code = isRecord(error) ? error["code"] : undefined;
  const isBusy = code === "CONFLICT" || code === "COMPUTER_PAUSING";
  return isBusy || isRetryableError(error) ? "transient" : "fatal";
}

/**
 * Missing and unreadable dates both give null, so that the next source is tried.
 */
function timeOf(text = ""): number | null {
  const time = Date.parse(text);
  return Number.isNaN(time) ? null : time;
}

/** When to fetch a fresh address: when the server says, or else some time before this one expires. */
export function screenRenewAt(
  capability: Pick<ScreenConnection, "renewAfter" | "expiresAt"> | null | undefined,
  url: string | null | undefined,
  now: number,
  { defaultTtlMs = 45 * 60_000, leadMs = 9 * 60_000, minLeadMs = 60_000 } = {},
): number {
  const expiry = timeOf(capability?.expiresAt) ?? (url ? screenCapabilityExpiresAt(url) : null);
  const due = timeOf(capability?.renewAfter) ?? (expiry === null ? null : expiry - leadMs);
  // A due time in the past is moved to a minute from now, so renewals can't follow each other
  // without a pause.
  return due === null ? now + defaultTtlMs : Math.max(due, now + minLeadMs);
}

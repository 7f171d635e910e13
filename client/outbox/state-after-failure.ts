import { errorStatus, isServerUnreachable } from "#shared/net/failures.ts";
import { isModelRequiredSendError } from "#shared/runs/send-errors.ts";
import { isOutboxStorageFailure, type UnsentSendState } from "./unsent-send.ts";

/** Refusals that another attempt may get past. */
const passingStatuses = new Set([408, 409, 425, 426, 429]);

/** The device had no token to send with, or one that was being replaced: the message is all right. */
export class TokenMissing extends Error {}

export function stateAfterFailure(failure: unknown): UnsentSendState {
  if (failure instanceof TokenMissing) return "queued";
  if (isOutboxStorageFailure(failure)) return "failed"; // whatever the disk's own failure sounds like
  const status = errorStatus(failure);
  const cause = failure instanceof Error ? failure.cause : undefined;
  if (isServerUnreachable(failure) || (status ?? errorStatus(cause)) === 429) return "queued";
  if (isModelRequiredSendError(failure)) return "failed";
  const isRefused =
    status !== undefined && status >= 400 && status < 500 && !passingStatuses.has(status);
  return isRefused ? "refused" : "failed";
}

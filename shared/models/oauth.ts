import { abortableDelay } from "../net/cancellation.ts";

export type ModelOAuthCheck =
  | { status: "pending" }
  | { status: "ready" }
  | { status: "error"; error: string };

interface PollOptions {
  attempts?: number;
  pollIntervalMs?: number;
  signal?: AbortSignal | undefined;
}

/** Polls until a sign-in at a provider has ended. A check that fails is not retried. */
export async function waitForModelOAuthCompletion(
  check: () => Promise<ModelOAuthCheck>,
  { attempts = 180, pollIntervalMs = 5000, signal }: PollOptions = {},
): Promise<{ status: "ready" }> {
  function failIfAborted() {
    if (signal?.aborted) throw signal.reason ?? new Error("OAuth polling cancelled");
  }
  for (let attempt = 1; attempt <= attempts; attempt++) {
    failIfAborted();
    const answer = await check();
    failIfAborted();
    if (answer.status === "ready") return answer;
    if (answer.status === "error") throw new Error(answer.error);
    if (attempt < attempts) await abortableDelay(pollIntervalMs, signal);
  }
  throw new Error("Sign-in timed out. Try again.");
}

/** Holds a screen's one sign-in in progress. */
export interface ModelOAuthAttempts {
  current: AbortController | null;
}

/** A listener of the abort may begin a new attempt, which is then left alone. */
export function cancelModelOAuthAttempt(holder: ModelOAuthAttempts, onCleared: () => void): void {
  const attempt = holder.current;
  attempt?.abort();
  finishModelOAuthAttempt(holder, attempt, onCleared);
}

/** Does nothing for an attempt that was cancelled or replaced. */
export function finishModelOAuthAttempt(
  holder: ModelOAuthAttempts,
  attempt: AbortController | null,
  onCleared: () => void,
): void {
  if (holder.current !== attempt) return;
  holder.current = null;
  onCleared();
}

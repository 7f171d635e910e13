import { clearSessionToken } from "../session/session.ts";

const listeners = new Set<() => void>();
let passwordChangesRunning = 0;

/** The server no longer knows this session: whoever listens leads to the sign-in. */
export async function rejectSession(): Promise<void> {
  await clearSessionToken();
  for (const listener of listeners) listener();
}

export function subscribeSessionRejected(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

/**
 * A changed password ends the old session before this device has stored the new one. What the
 * server refuses meanwhile doesn't mean that the person is signed out.
 */
export async function duringPasswordChange<Result>(change: () => Promise<Result>): Promise<Result> {
  passwordChangesRunning += 1;
  try {
    return await change();
  } finally {
    passwordChangesRunning -= 1;
  }
}

export const isPasswordChanging = (): boolean => passwordChangesRunning > 0;

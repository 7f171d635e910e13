import { createListeners } from "#shared/state/listeners.ts";
import { noteSession } from "../session/note-session.ts";
import { clearSessionToken } from "../session/session.ts";
import { loadVerifiedIntegrationsScope } from "../session/verified-scope.ts";

const rejections = createListeners();
let passwordChangesRunning = 0;

/** The server no longer knows this session: whoever listens leads to the sign-in. */
export async function rejectSession(): Promise<void> {
  const isSameSession = noteSession();
  // Whose screens are open can't be read any more once the token is gone.
  await loadVerifiedIntegrationsScope();
  if (!isSameSession()) return;
  await clearSessionToken();
  rejections.notify();
}

export const subscribeSessionRejected = rejections.subscribe;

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

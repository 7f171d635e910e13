import { type ApiRequestContext, captureApiRequestContext } from "#client/api/request-context.ts";
import { noteSession, subscribeSession } from "#client/session/note-session.ts";
import { spaceSelectionGeneration } from "#client/session/space.ts";
import { microphone } from "#platform/media/microphone.ts";
import { microphoneState } from "#platform/runtime/app-state.ts";

// What a realtime call and a dictation are bound to. The texts of managed deployments are Chinese.

/** The server, session and space in which a voice operation began. */
export interface VoiceContext {
  requestContext: ApiRequestContext;
  current: () => boolean;
  /** Throws when the context is no longer the current one. */
  check: () => void;
}

export async function captureVoiceContext(signal: AbortSignal): Promise<VoiceContext> {
  const isSameSession = noteSession();
  // It stays when the selected space is chosen again, as by a press on the open chat in the inbox.
  const selection = spaceSelectionGeneration();
  const current = () =>
    !signal.aborted && isSameSession() && selection === spaceSelectionGeneration();
  function check() {
    if (!current()) throw new Error("聊天环境已切换");
  }
  const requestContext = await captureApiRequestContext().finally(check);
  return { requestContext, current, check };
}

/**
 * Calls `onChange` when the context is gone, perhaps more than once. Returns what ends that, as the
 * signal does too.
 */
export function watchVoiceContext(
  current: () => boolean,
  onChange: () => void,
  signal?: AbortSignal,
): () => void {
  const unsubscribe = subscribeSession(() => {
    if (!current()) onChange();
  });
  if (signal?.aborted) unsubscribe();
  signal?.addEventListener("abort", unsubscribe);
  return unsubscribe;
}

/**
 * Calls `onLeave` when the app leaves the foreground, until the signal aborts. Returns the way to
 * ask for the microphone meanwhile: Android counts the app as in the background behind that prompt.
 */
export function watchForeground(onLeave: () => void, signal: AbortSignal) {
  let isPromptOpen = false;
  const unsubscribe = microphoneState.onChange((state) => {
    if (state !== "active" && !isPromptOpen) onLeave();
  });
  signal.addEventListener("abort", unsubscribe);
  return async function askForMicrophone() {
    isPromptOpen = true;
    const isAllowed = await microphone.requestPermission().finally(() => (isPromptOpen = false));
    if (!isAllowed) throw new Error("请允许麦克风权限");
    return { isInBackground: microphoneState.current() === "background" };
  };
}

export const failureMessage = (failure: unknown, fallback: string): string =>
  (failure instanceof Error && failure.message) || fallback;

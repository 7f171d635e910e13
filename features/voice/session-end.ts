import { noteSession, subscribeSession } from "#client/session/note-session.ts";

/** Calls `end` when the person signs out or changes the server. The signal ends the watch. */
export function onSessionEnd(signal: AbortSignal, end: () => void): void {
  const isCurrent = noteSession();
  signal.addEventListener(
    "abort",
    subscribeSession(() => isCurrent() || end()),
  );
}

import { subscribeApiBase } from "#client/session/server.ts";
import { noteSession } from "#client/session/note-session.ts";
import { subscribeSessionGeneration } from "#client/session/session.ts";

/** Calls `end` when the person signs out or changes the server. The signal ends the watch. */
export function onSessionEnd(signal: AbortSignal, end: () => void): void {
  const isCurrent = noteSession();
  const check = () => isCurrent() || end();
  const subscriptions = [subscribeSessionGeneration(check), subscribeApiBase(check)];
  signal.addEventListener("abort", () => subscriptions.forEach((unsubscribe) => unsubscribe()));
}

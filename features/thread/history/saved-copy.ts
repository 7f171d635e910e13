import { useEffect } from "react";
import { savedChatsScope } from "#client/saved/saved-chats-scope.ts";
import { readSavedThread, savedChatTarget, writeSavedThread } from "#client/saved/saved-chats.ts";
import type { ThreadTarget } from "#shared/thread/thread-target.ts";
import { isWindowOpen } from "./reading-place.ts";
import type { ThreadSync } from "./sync-context.ts";
import type { ThreadHistory, ThreadHistoryState } from "./types.ts";

/** A change is written once nothing has followed it for so long, in milliseconds. */
const quietPeriod = 600;

/** Shows what the device knows of the thread until the server answers. */
export async function showSavedThread(
  { latest }: ThreadSync,
  target: ThreadTarget,
  signal: AbortSignal,
): Promise<void> {
  const name = savedChatTarget(target);
  const { history } = latest();
  const scope = await savedChatsScope();
  if (signal.aborted || !scope || latest().messageId || holdsThread(history, name)) return;
  const saved = readSavedThread(scope, name);
  if (!saved) return;
  history.snapshotOrigin.current = scope;
  history.setShowingSaved(true);
  history.commitSnap(saved);
}

export const holdsThread = ({ snapRef }: ThreadHistory, name: string): boolean =>
  snapRef.current !== null && savedChatTarget(snapRef.current) === name;

/** Writes the thread as it is now, unless a change follows. Returns what puts the write off. */
function saveSoon(history: ThreadHistoryState, name: string): (() => void) | undefined {
  const thread = history.snapRef.current;
  const origin = history.snapshotOrigin.current;
  if (!thread || !origin || !holdsThread(history, name)) return undefined;
  // Between a window and the newest messages some may be missing.
  if (history.showingSaved || history.isDeleted || isWindowOpen(history)) return undefined;
  history.pendingSave.current = () => writeSavedThread(origin, name, thread);
  const timer = setTimeout(() => saveNow(history.pendingSave), quietPeriod);
  return () => clearTimeout(timer);
}

function saveNow(pendingSave: ThreadHistory["pendingSave"]) {
  const write = pendingSave.current;
  pendingSave.current = null;
  write?.();
}

/** Keeps the device's copy up to date. What is still to be written is written on leaving. */
export function useSavedCopy(history: ThreadHistoryState, target: ThreadTarget, awake: boolean) {
  const { pendingSave } = history;
  const name = savedChatTarget(target);
  useEffect(() => saveSoon(history, name), [history, name]);
  // A phone may end an app in the background without another word.
  useEffect(() => () => saveNow(pendingSave), [pendingSave, name, awake]);
}

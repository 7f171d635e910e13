import { useEffect, useState, useSyncExternalStore } from "react";
import {
  currentReadySessionGeneration,
  currentSessionGeneration,
  queueSessionWrite,
  subscribeSessionGeneration,
} from "#client/session/session.ts";

/**
 * Nothing while the session changes: there is no token to be read then, though the person stays
 * signed in when they have only changed their password.
 */
export function useSettledSession(): number | undefined {
  const generation = useSyncExternalStore(subscribeSessionGeneration, currentSessionGeneration);
  const ready = useSyncExternalStore(subscribeSessionGeneration, currentReadySessionGeneration);
  const [failed, setFailed] = useState<number>();
  const isChanging = generation !== ready;

  // A token that couldn't be stored never gets ready. The queue is through with it by then, and
  // whoever wrote it has had a turn to fall back on memory.
  useEffect(() => {
    if (!isChanging) return undefined;
    let isOver = false;
    async function waitForWrite() {
      await queueSessionWrite(async () => {});
      await new Promise((resolve) => setTimeout(resolve));
      if (!isOver) setFailed(generation);
    }
    void waitForWrite();
    return () => {
      isOver = true;
    };
  }, [isChanging, generation]);

  return isChanging && failed !== generation ? undefined : generation;
}

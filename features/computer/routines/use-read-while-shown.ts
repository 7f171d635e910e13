import { useIsFocused } from "expo-router";
import { useEffect, useEffectEvent } from "react";
import { noteSession } from "#client/session/note-session.ts";
import { useInSpace } from "#ui/hooks/leaving.ts";
import { useAppForeground } from "#ui/hooks/foreground.ts";

/**
 * Reads whenever the screen comes into view or `id` changes, and from then on at each interval, if
 * one is given. Without an id it reads nothing.
 */
export function useReadWhileShown(id: string, read: () => unknown, intervalMs?: number): void {
  const isFocused = useIsFocused();
  const isInSpace = useInSpace();
  const isShown = useAppForeground() && isFocused && isInSpace;
  const readNow = useEffectEvent(read);
  useEffect(() => {
    if (!isShown || !id) return undefined;
    readNow();
    if (intervalMs === undefined) return undefined;
    const isSameSession = noteSession();
    const timer = setInterval(() => {
      if (isSameSession()) readNow();
    }, intervalMs);
    return () => clearInterval(timer);
  }, [isShown, id, intervalMs]);
}

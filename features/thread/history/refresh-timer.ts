import { useFocusEffect } from "expo-router";
import { useCallback } from "react";
import { isRetryableError } from "#shared/net/failures.ts";
import type { LoadedRun } from "#shared/thread/loaded-thread.ts";
import type { ThreadTarget } from "#shared/thread/thread-target.ts";
import { holdsOlderPages } from "./reading-place.ts";
import { refreshThread } from "./refresh-thread.ts";
import type { ThreadSync } from "./sync-context.ts";

const working = new Set<string>(["queued", "leased", "running"]);

export function threadRefreshDelayMs(
  status: LoadedRun["status"] | undefined,
  { liveSubscribed, readOnly }: { liveSubscribed: boolean; readOnly: boolean },
): number {
  const isWorking = status !== undefined && working.has(status);
  if (readOnly) return isWorking ? 750 : 5000;
  if (!isWorking) return 60_000;
  return liveSubscribed ? 30_000 : 10_000;
}

interface Pace {
  status: LoadedRun["status"] | undefined;
  readOnly: boolean;
}

/** Fetches the thread from time to time, in case an event was lost. Returns what ends it. */
function startTimer(sync: ThreadSync, target: ThreadTarget, { status, readOnly }: Pace) {
  let isOver = false;
  let timer: ReturnType<typeof setTimeout>;

  function arm() {
    const liveSubscribed = sync.liveSubscribed.current;
    const delay = threadRefreshDelayMs(status, { liveSubscribed, readOnly });
    timer = setTimeout(() => void refresh(), delay);
  }

  async function refresh() {
    let failure: unknown;
    try {
      if (!holdsOlderPages(sync.latest().history)) await refreshThread(sync, target);
    } catch (error) {
      failure = error; // never shown: what is on screen still holds
    }
    if (!isOver && isRetryableError(failure)) arm();
  }

  arm();
  return () => {
    isOver = true;
    clearTimeout(timer);
  };
}

/** Runs while the thread is in view; its pace follows what the bot does. */
export function useRefreshTimer(
  sync: ThreadSync,
  { botId, groupId }: ThreadTarget,
  { foreground, readOnly, status }: Pace & { foreground: boolean },
): void {
  useFocusEffect(
    useCallback(() => {
      if (!foreground || !(botId ?? groupId)) return undefined;
      return startTimer(sync, { botId, groupId }, { status, readOnly });
    }, [sync, botId, groupId, foreground, readOnly, status]),
  );
}

import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { queryClient } from "#client/stores/queries.ts";
import type { Routine } from "#contract/work/routines.ts";
import { useSession } from "#ui/hooks/use-session.ts";
import { loadBotRoutines, oldestFirst, routinesQuery } from "./bot-routines.ts";
import { useReadWhileShown } from "./use-read-while-shown.ts";

export const ROUTINES_POLL_MS = 15_000;

export interface BotRoutines {
  /** Oldest first. Undefined until a list is in the cache. */
  routines: Routine[] | undefined;
  error: Error | null;
  /** False while the list is still the one that an earlier screen left in the cache. */
  readSinceShown: boolean;
  failedSinceShown: boolean;
}

/** All screens read the same entry of the cache, so a switch shows on all of them at once. */
export function useBotRoutines(botId: string, { poll = true } = {}): BotRoutines {
  const session = useSession();
  const [shownAt] = useState(Date.now);
  const { data, error, dataUpdatedAt, errorUpdatedAt } = useQuery(
    { ...routinesQuery(botId, session), enabled: false, select: oldestFirst },
    queryClient,
  );
  useReadWhileShown(botId, () => loadBotRoutines(botId), poll ? ROUTINES_POLL_MS : undefined);
  return {
    routines: data,
    error,
    readSinceShown: dataUpdatedAt >= shownAt,
    failedSinceShown: errorUpdatedAt >= shownAt && errorUpdatedAt > dataUpdatedAt,
  };
}

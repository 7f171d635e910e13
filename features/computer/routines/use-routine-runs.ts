import { type InfiniteData, type QueryKey, useInfiniteQuery } from "@tanstack/react-query";
import { rpc } from "#client/api/rpc.ts";
import { queryClient, queryIn } from "#client/stores/queries.ts";
import type { RoutineHistory, RoutineRunCursor } from "#contract/work/routines.ts";
import { mergeRoutineRunPages, routineHistoryPage } from "#shared/runs/run-history.ts";
import { useSession } from "#ui/hooks/use-session.ts";
import { useReadWhileShown } from "./use-read-while-shown.ts";

export const ROUTINE_RUNS_POLL_MS = 15_000;

/** A routine's runs, newest first. A poll reads all the pages again that have been loaded. */
export function useRoutineRuns(routineId: string) {
  const session = useSession();
  const query = useInfiniteQuery<
    RoutineHistory,
    Error,
    InfiniteData<RoutineHistory>,
    QueryKey,
    RoutineRunCursor | null
  >(
    {
      queryKey: queryIn(session, "routines/history", { routineId }).queryKey,
      queryFn: ({ pageParam, signal }) =>
        rpc("routines/history", routineHistoryPage(routineId, pageParam), { signal }),
      initialPageParam: null,
      getNextPageParam: ({ nextCursor }) => nextCursor,
      enabled: false,
    },
    queryClient,
  );
  // By default a poll would cancel the older page that the person is waiting for.
  const read = () => query.refetch({ cancelRefetch: false });
  useReadWhileShown(routineId, read, ROUTINE_RUNS_POLL_MS);
  return {
    runs: query.data ? mergeRoutineRunPages(query.data.pages) : null,
    failed: query.isError,
    hasOlder: query.hasNextPage,
    loadingOlder: query.isFetchingNextPage,
    loadOlder: () => void query.fetchNextPage(),
    retry: () => void read(),
  };
}

import { useQuery } from "@tanstack/react-query";
import { useSyncExternalStore } from "react";
import type { ProcedureName, ProcedureOutput } from "#client/api/procedures.ts";
import { currentSessionGeneration, subscribeSessionGeneration } from "#client/session/session.ts";
import { queryClient, rpcQuery } from "#client/stores/queries.ts";

/**
 * Renders what the query cache holds under `rpcQuery` with the same arguments. It never fetches:
 * the screen does, with `fetchFresh` (inside `useLoad`, to fetch on focus) and `writeSaved`.
 *
 * Import this file only from screens that load lazily, or the cache's library joins the start-up.
 */
export function useRpcQuery<Name extends ProcedureName>(
  ...call: Parameters<typeof rpcQuery<Name>>
): { data: ProcedureOutput<Name> | undefined; error: Error | null } {
  // The query's key holds the session and the selected space, which the compiler can't see change.
  "use no memo";
  useSyncExternalStore(subscribeSessionGeneration, currentSessionGeneration);
  const { data, error } = useQuery({ ...rpcQuery<Name>(...call), enabled: false }, queryClient);
  return { data, error };
}

import { useQuery } from "@tanstack/react-query";
import { queryClient, queryIn, type QueryRest } from "#client/stores/queries.ts";
import type {
  ProcedureInput,
  ProcedureName,
  ProcedureOutput,
} from "#contract/catalogue/procedures.ts";
import { useSession } from "./use-session.ts";

/**
 * Renders what the query cache holds under `rpcQuery` with the same arguments. It never fetches:
 * the screen does, with `fetchFresh` (inside `useLoad`, to fetch on focus) and `writeSaved`.
 *
 * Import this file only from screens that load lazily, or the cache's library joins the start-up.
 */
export function useRpcQuery<Name extends ProcedureName>(
  procedure: Name,
  ...[input, spaceId]: QueryRest<ProcedureInput<Name>>
): { data: ProcedureOutput<Name> | undefined; error: Error | null } {
  const query = queryIn(useSession(), procedure, input, spaceId);
  const { data, error } = useQuery({ ...query, enabled: false }, queryClient);
  return { data, error };
}

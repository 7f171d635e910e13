import {
  CancelledError,
  type FetchQueryOptions,
  hashKey,
  QueryClient,
  type QueryKey,
  queryOptions,
  type Updater,
} from "@tanstack/react-query";
import type {
  ProcedureInput,
  ProcedureName,
  ProcedureOutput,
} from "#contract/catalogue/procedures.ts";
import { t } from "#i18n/t.ts";
import { captureApiRequestContext } from "../api/request-context.ts";
import { rpc, type RpcOptions } from "../api/rpc.ts";
import { currentSession, type SessionNote } from "../session/note-session.ts";
import { registerSessionDiskCache } from "../session/session.ts";

/** What servers hold and seldom change. In memory only. */
export const queryClient = new QueryClient({
  defaultOptions: {
    queries: {
      staleTime: 30_000,
      gcTime: 1_800_000,
      refetchOnWindowFocus: false,
      retry: false,
      networkMode: "always", // the server may stand in the same house, with no way out
      structuralSharing: false, // it rebuilds records, which would lose the stored names in them
    },
  },
});

export const clearQueries = (): void => queryClient.clear();

// Every change of session, before anyone else can sign in.
registerSessionDiskCache(clearQueries);

/** What follows the name of a procedure: its input, and a space other than the selected one. */
export type QueryRest<Input> = {} extends Input
  ? [input?: Input, spaceId?: string]
  : undefined extends Input
    ? [input?: Input, spaceId?: string]
    : [input: Input, spaceId?: string];

/** The types of `rpc` for a name that isn't known yet. */
function ask<Name extends ProcedureName>(
  procedure: Name,
  input: unknown,
  options: RpcOptions,
): Promise<ProcedureOutput<Name>>;
function ask(procedure: string, input: unknown, options: RpcOptions): Promise<unknown> {
  return rpc<string>(procedure, input, options);
}

const scopeOf = ({ apiBase, sessionGeneration, selectionId }: SessionNote, spaceId?: string) =>
  [
    `server:${apiBase}`,
    `session:${sessionGeneration}`,
    `space:${spaceId ?? selectionId ?? ""}`,
  ] as const;

/** For `useQuery` and the functions below. An answer for another server, person or space is dropped. */
export function rpcQuery<Name extends ProcedureName>(
  procedure: Name,
  ...[input, spaceId]: QueryRest<ProcedureInput<Name>>
) {
  return queryIn(currentSession(), procedure, input, spaceId);
}

/** For components, which take the session from `useSession` so as to notice when it changes. */
export function queryIn<Name extends ProcedureName>(
  session: SessionNote,
  procedure: Name,
  input: unknown,
  spaceId?: string,
) {
  const scope = scopeOf(session, spaceId);
  function checkScope() {
    if (scopeOf(currentSession(), spaceId).join("\n") !== scope.join("\n")) {
      throw new Error(t("Something went wrong. Try again."));
    }
  }
  return queryOptions({
    queryKey: [...scope, procedure, input ?? {}],
    async queryFn({ signal }) {
      checkScope();
      const requestContext = await captureApiRequestContext(spaceId);
      const output = await ask(procedure, input, { signal, requestContext });
      checkScope();
      return output;
    },
  });
}

/** Whoever waits for the fetch is told: by default they would get the old data as if it were new. */
const cancelFetch = (cache: QueryClient, queryKey: QueryKey) =>
  cache.cancelQueries({ queryKey, exact: true }, { silent: true });

/** Shows what was saved at once. An older answer that is still on its way can't undo it. */
export async function writeSaved<Data>(
  cache: QueryClient,
  key: QueryKey,
  data: Updater<Data | undefined, Data | undefined>,
): Promise<void> {
  await cancelFetch(cache, key);
  cache.setQueryData<Data>(key, data);
}

/** By key, the latest refresh under way. */
const refreshes = new Map<string, Promise<unknown>>();

/**
 * Asks the server even when the cache holds a fresh answer. A fetch that is under way is repeated,
 * since it may have read what has changed since, unless `reuse` says that it will do.
 */
export async function fetchFresh<Data, Key extends QueryKey>(
  cache: QueryClient,
  options: FetchQueryOptions<Data, Error, Data, Key>,
  { reuse = false }: { reuse?: boolean } = {},
): Promise<Data> {
  if (reuse) return cache.fetchQuery({ ...options, staleTime: 0 });
  const hash = hashKey(options.queryKey);
  const own = refresh();
  refreshes.set(hash, own);
  return own;

  async function refresh(): Promise<Data> {
    await cancelFetch(cache, options.queryKey);
    try {
      return await cache.fetchQuery({ ...options, staleTime: 0 });
    } catch (error) {
      const latest = refreshes.get(hash);
      if (!(error instanceof CancelledError) || !latest || latest === own) throw error;
      // oxlint-disable-next-line typescript/no-unsafe-type-assertion -- the same key, the same data
      return (await latest) as Data;
    } finally {
      if (refreshes.get(hash) === own) refreshes.delete(hash);
    }
  }
}

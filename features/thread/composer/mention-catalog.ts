/*
 * Loads the routines of the given bots and the connectors side by side, and hands each of the two
 * to `take` as soon as its own requests have settled. Both halves send their requests with one
 * context, captured before either starts. A request that fails leaves its share empty and turns
 * the result false instead of rejecting. Nothing is handed over once `isCurrent` says no.
 */
import { captureApiRequestContext } from "#client/api/request-context.ts";
import { rpc, type RpcOptions } from "#client/api/rpc.ts";
import {
  connectionCatalogScope,
  requestConnectionCatalog,
} from "#client/stores/connection-catalog.ts";
import type { Routine } from "#contract/work/routines.ts";
import type { MentionTarget } from "#features/messages/types.ts";
import {
  connectorMentionTargets,
  type ConnectorOption,
  mentionConnectorsFrom,
} from "#shared/composer/connector-mentions.ts";
import { createRoutineMentionBatcher } from "#shared/composer/routine-mentions.ts";

type NamedRoutine = Routine & { botName: string };

/** What "@" can name besides bots and groups. */
export interface MentionCatalog {
  routines: readonly NamedRoutine[];
  connectors: readonly ConnectorOption[];
  /** The connectors again, for mentions in messages. */
  apps: MentionTarget[];
}

interface NamedBot {
  id: string;
  name: string;
}

export interface CatalogLoad {
  bots: readonly NamedBot[];
  signal: AbortSignal;
  /** Whether server, person and space are still those for which it loads. */
  isCurrent: () => boolean;
  /** Takes each part as soon as it is there. */
  take: (part: Partial<MentionCatalog>) => void;
}

/** True when everything could be loaded. What couldn't be counts as empty. Never fails. */
export async function loadMentionCatalog(load: CatalogLoad): Promise<boolean> {
  try {
    const requestContext = await captureApiRequestContext();
    // Capturing the context is awaited, so the person or space may have changed by now. Without
    // this check requests would go out for a composer that no longer wants them.
    if (!load.isCurrent()) return false;
    const options = { requestContext, signal: load.signal };
    const parts = await Promise.all([loadRoutines(load, options), loadConnectors(load, options)]);
    return parts.every(Boolean);
  } catch {
    // Reached when the context can't be captured, or when a callback of the caller throws.
    return false;
  }
}

async function loadRoutines({ bots, signal, isCurrent, take }: CatalogLoad, options: RpcOptions) {
  let isComplete = true;
  // Called before each request, so that a lookup begun earlier sends nothing more after a change
  // of person or space.
  const checkCurrent = () => {
    if (!isCurrent()) throw new Error("Request aborted.");
  };
  const lookUp = createRoutineMentionBatcher<Routine>(
    async (botIds, batchSignal) => {
      checkCurrent();
      return rpc("routines/listForMentions", { botIds }, { ...options, signal: batchSignal });
    },
    async (botId) => {
      checkCurrent();
      return rpc("routines/list", { botId }, options);
    },
  );
  const found = await Promise.all(
    bots.map(async ({ id, name: botName }) => {
      try {
        return (await lookUp(id, signal)).map((routine) => ({ ...routine, botName }));
      } catch {
        // One failing bot costs only its own routines: with two routines for the first bot, a
        // failure for the second and one routine for the third, three are taken, in the order of
        // the bots, and the result is false.
        isComplete = false;
        return [];
      }
    }),
  );
  if (isCurrent()) take({ routines: found.flat() });
  return isComplete;
}

async function loadConnectors({ signal, isCurrent, take }: CatalogLoad, options: RpcOptions) {
  // Settled rather than all, since either list is of use without the other.
  const [connections, catalog] = await Promise.allSettled([
    rpc("connections/list", {}, options),
    requestConnectionCatalog(
      connectionCatalogScope(),
      () => rpc("connections/catalog", {}, options),
      signal,
    ),
  ]);
  const own = connections.status === "fulfilled" ? connections.value : [];
  // A catalog that arrives without a value also counts as empty, yet as loaded: the result below
  // looks only at the status.
  const apps = (catalog.status === "fulfilled" && catalog.value) || [];
  if (isCurrent()) {
    take({
      connectors: mentionConnectorsFrom(own, apps),
      apps: connectorMentionTargets(own, apps).map(({ id, name, logo }) => ({
        id,
        name,
        logo: logo ?? undefined,
        kind: "connector",
      })),
    });
  }
  return connections.status === "fulfilled" && catalog.status === "fulfilled";
}

import type { Connection, ConnectionCatalogItem } from "#contract/tools/connections.ts";
import { abortableDelay } from "../net/cancellation.ts";
import { requireWebAddress } from "../net/openable.ts";
import { nextCatalogAccountLabel } from "./catalog-accounts.ts";

const POLL_INTERVAL_MS = 2000;
const CONNECT_ATTEMPTS = 45;

export type ConnectResult =
  /** An app that needs no sign-in is connected without a row. */
  | { status: "connected"; row?: Connection }
  /** The caller gave up, or the connection was revoked or is gone. */
  | { status: "aborted" }
  /** The user may still finish signing in. */
  | { status: "pending" };

/** Calls "connections/complete". */
export type CompleteConnection = (input: { connectionId: string }) => Promise<Connection>;

interface Stop {
  signal: AbortSignal;
  /** Turns false when the caller's screen, session or space has moved on. */
  isCurrent?: (() => boolean) | undefined;
}

export interface ConnectOptions extends Stop {
  /** Calls "connections/begin". */
  begin: (input: {
    connectorId: string;
    provider: string;
    displayName: string;
  }) => Promise<{ connectionId: string; authorizationUrl: string | null }>;
  complete: CompleteConnection;
  /** Resolves with false when the person doesn't want the page. */
  openUrl: (address: string) => Promise<unknown>;
}

const isStopped = ({ signal, isCurrent }: Stop) => signal.aborted || isCurrent?.() === false;

const isGone = (failure: unknown) =>
  failure instanceof Error && "code" in failure && failure.code === "NOT_FOUND";

/** Rejects when the connection can't be begun or its authorisation page can't be opened. */
export async function connectCatalogItem(
  app: ConnectionCatalogItem,
  connections: readonly Connection[],
  { begin, complete, openUrl, ...stop }: ConnectOptions,
): Promise<ConnectResult> {
  const { connectionId, authorizationUrl } = await begin({
    connectorId: app.connectorId,
    provider: app.slug,
    displayName: nextCatalogAccountLabel(connections, app),
  });
  if (isStopped(stop)) return { status: "aborted" };
  if (authorizationUrl) {
    const isOpened = await openUrl(requireWebAddress(authorizationUrl));
    if (isOpened === false) return { status: "aborted" };
  } else if (app.noAuth) return { status: "connected" };
  return waitForConnection(connectionId, complete, { ...stop, attempts: CONNECT_ATTEMPTS });
}

/** Polls while the user signs in. It never rejects: a failed call counts as an attempt. */
export async function waitForConnection(
  connectionId: string,
  complete: CompleteConnection,
  { attempts, ...stop }: Stop & { attempts: number },
): Promise<ConnectResult> {
  for (let attempt = 0; attempt < attempts && !isStopped(stop); attempt += 1) {
    let row: Connection | undefined;
    try {
      row = await complete({ connectionId });
    } catch (failure) {
      if (isGone(failure)) return { status: "aborted" };
    }
    if (isStopped(stop) || row?.status === "revoked") return { status: "aborted" };
    if (row?.status === "connected") return { status: "connected", row };
    await abortableDelay(POLL_INTERVAL_MS, stop.signal);
  }
  return { status: isStopped(stop) ? "aborted" : "pending" };
}

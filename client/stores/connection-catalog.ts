/*
 * Keeps one catalogue in memory, for one scope at a time, and shares a load among those who ask
 * during it. A request puts its own state in place, and its end replaces that state only if it is
 * still there. Listeners hear only of a catalogue that has arrived.
 */
import type { ConnectionCatalogItem } from "#contract/tools/connections.ts";
import { createListeners } from "#shared/state/listeners.ts";
import { currentApiBase } from "../session/server.ts";
import { currentSessionGeneration } from "../session/session.ts";
import { selectedSpaceId } from "../session/space.ts";

type Catalog = ConnectionCatalogItem[];

interface ConnectionCatalogState {
  scope: string;
  catalog?: Catalog | undefined;
  /** The load under way. */
  request?: Promise<Catalog | undefined>;
}

let state: ConnectionCatalogState | undefined;
const { subscribe, notify } = createListeners();

export const subscribeConnectionCatalog = subscribe;

/** The apps that can be used in a chat differ from space to space. */
export const connectionCatalogScope = (
  apiBase = currentApiBase(),
  sessionGeneration = currentSessionGeneration(),
  spaceId = selectedSpaceId(),
): string => JSON.stringify([apiBase, sessionGeneration, spaceId]);

export const loadedConnectionCatalog = (scope: string): Catalog | undefined =>
  state?.scope === scope ? state.catalog : undefined;

export const connectionCatalogLoading = (scope: string): boolean =>
  state?.scope === scope && state.request !== undefined;

/** Whoever asks while a load is under way shares it. A failed one leaves the last catalogue. */
export function requestConnectionCatalog(
  scope: string,
  load: () => Promise<Catalog | undefined>,
  signal?: AbortSignal,
): Promise<Catalog | undefined> {
  // The second caller's `load` and `signal` go unused, so its abort ends nothing.
  if (state?.scope === scope && state.request) return state.request;
  const before = loadedConnectionCatalog(scope);
  const request = load();
  const own: ConnectionCatalogState = { scope, catalog: before, request };
  state = own;

  // Runs after success, failure or abort. Once an abort or a newer request has replaced `own`, a
  // late answer changes nothing.
  function settle(loaded?: Catalog) {
    signal?.removeEventListener("abort", giveUp);
    if (state !== own) return;
    state = { scope, catalog: loaded ?? before };
    if (loaded) notify();
  }
  // Drops its argument, so that an error or an abort event isn't taken for a catalogue.
  const giveUp = () => settle();

  // A signal that was aborted earlier fires no further event.
  if (signal?.aborted) settle();
  else signal?.addEventListener("abort", giveUp);
  // Handles a rejection for the store alone; the caller still gets it through `request`.
  request.then(settle, giveUp);
  return request;
}

/** For tests. */
export function resetConnectionCatalog(): void {
  state = undefined;
}

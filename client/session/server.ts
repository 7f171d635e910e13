import { secureStore } from "#platform/device/secure-store.ts";
import { createListeners } from "#shared/state/listeners.ts";
import { API_BASE_STORAGE_KEY, defaultApiBase, storedApiBase } from "./address.ts";
import { sessionBelongings } from "./belongings.ts";

/** Normalised. None until the stored choice was loaded. */
let apiBase: string | undefined;
/** The key store could not be read, and the default address was given out in its place. */
let hasGuessed = false;
const changes = createListeners();

/** The server in use. */
export const currentApiBase = (): string => apiBase ?? readApiBase() ?? defaultApiBase();

/** For whoever can't wait for the load: the session that is stored too must reach no other server. */
export function readApiBase(): string | undefined {
  try {
    return storedApiBase(secureStore.readNow(API_BASE_STORAGE_KEY));
  } catch {
    hasGuessed = true;
    return undefined;
  }
}

/** False when callers may hold another address than the stored one. */
export const isApiBaseKnown = (): boolean => apiBase !== undefined || !hasGuessed;

/** Tries a key store again that could not be read, so that later calls go to the right server. */
export function retryApiBase(): void {
  if (isApiBaseKnown()) return;
  const stored = readApiBase();
  if (stored !== undefined) setCachedApiBase(stored);
}

export const subscribeApiBase = changes.subscribe;

/** In memory alone. Listeners hear of it even when the address is the same. */
export function setCachedApiBase(address: string): void {
  if (apiBase !== undefined && apiBase !== address) {
    sessionBelongings().clearUnsentMessages();
  }
  apiBase = address;
  changes.notify();
}

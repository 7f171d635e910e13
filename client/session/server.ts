import { secureStore } from "#platform/device/secure-store.ts";
import { createListeners } from "#shared/state/listeners.ts";
import { clearUnsentSends } from "../outbox/outbox.ts";
import { API_BASE_STORAGE_KEY, defaultApiBase, storedApiBase } from "./address.ts";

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

/**
 * False when the address that callers hold may not be the stored one: the token must then be neither
 * sent nor stored. Tries the key store again, so that a later call goes to the right server.
 */
export function confirmApiBase(): boolean {
  if (apiBase !== undefined || !hasGuessed) return true;
  const stored = readApiBase();
  if (stored !== undefined) setCachedApiBase(stored);
  return stored === defaultApiBase();
}

export const subscribeApiBase = changes.subscribe;

/** In memory alone. Listeners hear of it even when the address is the same. */
export function setCachedApiBase(address: string): void {
  if (apiBase !== undefined && apiBase !== address) clearUnsentSends();
  apiBase = address;
  changes.notify();
}

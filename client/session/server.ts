import { secureStore } from "#platform/device/secure-store.ts";
import { createListeners } from "#shared/state/listeners.ts";
import { clearUnsentSends } from "../outbox/outbox.ts";
import { API_BASE_STORAGE_KEY, storedApiBase } from "./address.ts";

/** Normalised. None until the stored choice was loaded. */
let apiBase: string | undefined;
const changes = createListeners();

/** The server in use. */
export const currentApiBase = (): string => apiBase ?? readApiBase();

/** For whoever can't wait for the load: the session that is stored too must reach no other server. */
function readApiBase(): string {
  try {
    return storedApiBase(secureStore.readNow(API_BASE_STORAGE_KEY));
  } catch {
    return storedApiBase(null);
  }
}

export const subscribeApiBase = changes.subscribe;

/** In memory alone. Listeners hear of it even when the address is the same. */
export function setCachedApiBase(address: string): void {
  if (apiBase !== undefined && apiBase !== address) clearUnsentSends();
  apiBase = address;
  changes.notify();
}

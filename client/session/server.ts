import { clearUnsentSends } from "../outbox/outbox.ts";
import { defaultApiBase } from "./address.ts";

/** Normalised. None until the stored choice was read: until then everything asks the default. */
let apiBase: string | undefined;
const listeners = new Set<() => void>();

/** The server in use. */
export const currentApiBase = (): string => apiBase ?? defaultApiBase();

export function subscribeApiBase(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

/** In memory alone. Listeners hear of it even when the address is the same. */
export function setCachedApiBase(address: string): void {
  if (apiBase !== undefined && apiBase !== address) clearUnsentSends();
  apiBase = address;
  for (const listener of listeners) listener();
}

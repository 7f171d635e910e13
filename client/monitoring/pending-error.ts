import type { StoreNow } from "./monitored-server.ts";
import {
  type AppIdentity,
  clearStartupError,
  readStartupError,
  saveStartupError,
} from "./startup-error.ts";

/** What ended a launch, or is about to, and hasn't been reported yet. */
export interface PendingError {
  error: unknown;
  /** It was the last launch, in a build that may have been another one. */
  previous?: { release: string | undefined; dist: string | undefined };
}

let store: StoreNow | undefined;
let identity: AppIdentity | undefined;
let pending: PendingError | undefined;

export function openErrorStore(opened: StoreNow, appIdentity: AppIdentity): void {
  store = opened;
  identity = appIdentity;
  const saved = readStartupError(store);
  if (!saved) return;
  const { error, ...previous } = saved;
  pending = { error, previous };
}

export const errorStore = (): StoreNow | undefined => store;
export const pendingError = (): PendingError | undefined => pending;

/** One that still waits from the last launch goes first: the new one may be its consequence. */
export function keepError(error: unknown): void {
  if (pending) return;
  pending = { error };
  saveStartupError(error, store, identity);
}

export function forgetError(): void {
  pending = undefined;
  clearStartupError(store);
}

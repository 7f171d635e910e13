let isReachable = true;
const listeners = new Set<() => void>();

/** As the last answer or failure showed it. */
export const isServerReachable = (): boolean => isReachable;

export function noteServerReachable(reachable: boolean): void {
  if (reachable === isReachable) return;
  isReachable = reachable;
  for (const listener of listeners) listener();
}

export function subscribeServerReachable(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

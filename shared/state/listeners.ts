export interface Listeners {
  /** Returns what ends it. */
  subscribe: (listener: () => void) => () => void;
  /** Calls all, in the order in which they came. */
  notify: () => void;
}

/** What every store here tells its changes through. Views follow one with `useSyncExternalStore`. */
export function createListeners(): Listeners {
  const listeners = new Set<() => void>();
  return {
    subscribe(listener) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
    notify() {
      for (const listener of listeners) listener();
    },
  };
}

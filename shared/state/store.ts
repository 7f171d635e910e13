import { createListeners } from "./listeners.ts";

export interface Store<Value> {
  read: () => Value;
  /** Returns the function that unsubscribes. */
  subscribe: (listener: () => void) => () => void;
  /** Listeners are not called when the value is the one that the store holds already. */
  set: (value: Value) => void;
}

/**
 * Holds one value and tells of its changes. Keep `set` to the store's own module, and export named
 * changes. Components follow a store with `useSyncExternalStore(store.subscribe, store.read)`.
 */
export function createStore<Value>(initial: Value): Store<Value> {
  const { subscribe, notify } = createListeners();
  let current = initial;
  return {
    subscribe,
    read: () => current,
    set(value) {
      if (Object.is(value, current)) return;
      current = value;
      notify();
    },
  };
}

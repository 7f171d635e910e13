export interface Listeners<News extends unknown[] = []> {
  /** Returns the function that unsubscribes. */
  subscribe: (listener: (...news: News) => void) => () => void;
  /** Calls all listeners, in the order in which they subscribed. */
  notify: (...news: News) => void;
}

/** For events, and for state that is changed in place. For a plain value there is `createStore`. */
export function createListeners<News extends unknown[] = []>(): Listeners<News> {
  const listeners = new Set<(...news: News) => void>();
  return {
    subscribe(listener) {
      // A wrapper, so that one function may subscribe twice and unsubscribe each time by itself.
      const own = (...news: News) => listener(...news);
      listeners.add(own);
      return () => void listeners.delete(own);
    },
    notify(...news) {
      for (const listener of listeners) listener(...news);
    },
  };
}

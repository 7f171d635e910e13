/** All who ask for a key share one promise. A failed one is forgotten, so that a retry works. */
export function createKeyedPromiseCache<Value, Details extends unknown[] = []>(
  load: (key: string, ...details: Details) => Promise<Value>,
) {
  const promises = new Map<string, Promise<Value>>();

  /** Given a promise, only that one, and none that has taken its place. */
  function forget(key: string, promise = promises.get(key)): void {
    if (promises.get(key) === promise) promises.delete(key);
  }

  return {
    /** The details are for the loader, when the key isn't enough for it. */
    get(key: string, ...details: Details): Promise<Value> {
      const known = promises.get(key);
      if (known) return known;
      const promise: Promise<Value> = load(key, ...details).catch((error: unknown) => {
        forget(key, promise);
        throw error;
      });
      promises.set(key, promise);
      return promise;
    },
    forget,
    clear: () => promises.clear(),
    get size() {
      return promises.size;
    },
  };
}

export interface LatestQueue<Value> {
  /** `done` is called when nothing more is to be performed for the key, also after a failure. */
  send: (
    key: string,
    value: Value,
    perform: (value: Value) => Promise<unknown>,
    done: () => void,
  ) => Promise<void>;
}

/** One call at a time for each key. What is wished for meanwhile counts only as it ends up. */
export function createLatestQueue<Value>(): LatestQueue<Value> {
  const latest = new Map<string, Value>();
  return {
    async send(key, value, perform, done) {
      const isBusy = latest.has(key);
      latest.set(key, value);
      if (isBusy) return;
      let performed = value;
      try {
        await perform(performed);
        for (let next = latest.get(key); next !== performed; next = latest.get(key)) {
          performed = next!;
          await perform(performed);
        }
      } finally {
        latest.delete(key);
        done();
      }
    },
  };
}

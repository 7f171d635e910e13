import { secureStore } from "#platform/device/secure-store.ts";
import { createStore } from "#shared/state/store.ts";
import { createTurns } from "#shared/state/turns.ts";
import { createTaskQueue } from "../session/task-queue.ts";

export interface StoredPreference<Value> {
  /** The default until it has been loaded. */
  current: () => Value;
  /** Never fails: when the device can't read it, the value stays as it is. */
  load: () => Promise<Value>;
  /** In force at once, and for as long as the app runs even when the device can't store it. */
  set: (value: Value) => Promise<Value>;
  subscribe: (listener: () => void) => () => void;
}

/**
 * A setting of this device. `parse` gets null when nothing is stored, and so gives the default.
 * When `format` gives null, the stored entry is removed.
 */
export function createStoredPreference<Value>(
  key: string,
  parse: (stored: string | null) => Value,
  format: (value: Value) => string | null = String,
): StoredPreference<Value> {
  const store = createStore(parse(null));
  const choices = createTurns();
  const queue = createTaskQueue();

  return {
    subscribe: store.subscribe,
    current: store.read,
    async load() {
      const isLatest = choices.note();
      const stored = await secureStore.read(key).then(parse, store.read);
      // A choice that was made meanwhile is newer than what was read.
      if (isLatest()) store.set(stored);
      return store.read();
    },
    async set(chosen) {
      choices.cancel();
      store.set(chosen);
      const text = format(chosen);
      const save = () => (text === null ? secureStore.remove(key) : secureStore.write(key, text));
      await queue(save).catch(() => {});
      return chosen;
    },
  };
}

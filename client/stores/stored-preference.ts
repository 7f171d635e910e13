import { secureStore } from "#platform/device/secure-store.ts";
import { createStore } from "#shared/state/store.ts";
import { createTurns } from "#shared/state/turns.ts";
import { createTaskQueue } from "../session/task-queue.ts";

export interface StoredPreference<Value> {
  /** The default until it has been loaded. */
  current: () => Value;
  /** Never fails: when the device can't read it, the value stays as it is. */
  load: () => Promise<Value>;
  /**
   * In force at once, and for as long as the app runs even when the device can't store it. Never
   * fails: `onRefused` hears that the next start won't know of it.
   */
  set: (value: Value, onRefused?: () => void) => Promise<Value>;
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
  // In a record of its own, so that listeners hear of every load and choice, even of the same value.
  const store = createStore({ value: parse(null) });
  const current = () => store.read().value;
  const choices = createTurns();
  const queue = createTaskQueue();

  return {
    subscribe: store.subscribe,
    current,
    async load() {
      const isLatest = choices.note();
      const stored = await secureStore.read(key).then(parse, current);
      // A choice that was made meanwhile is newer than what was read.
      store.set({ value: isLatest() ? stored : current() });
      return current();
    },
    async set(chosen, onRefused) {
      choices.cancel();
      store.set({ value: chosen });
      const text = format(chosen);
      const save = () => (text === null ? secureStore.remove(key) : secureStore.write(key, text));
      await queue(save).catch(() => onRefused?.());
      return chosen;
    },
  };
}

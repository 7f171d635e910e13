import { secureStore } from "#platform/device/secure-store.ts";
import { createTaskQueue } from "../session/task-queue.ts";
import { createListeners } from "#shared/state/listeners.ts";

export type OnOrOff = "on" | "off";

export interface StoredPreference {
  /** "off" until it has been loaded. */
  current: () => OnOrOff;
  load: () => Promise<OnOrOff>;
  /** In force at once, and for as long as the app runs even when the device can't store it. */
  set: (value: OnOrOff) => Promise<OnOrOff>;
  subscribe: (listener: () => void) => () => void;
}

export function createStoredPreference(
  key: string,
  normalize: (stored: string | null) => OnOrOff,
): StoredPreference {
  const { subscribe, notify } = createListeners();
  const queue = createTaskQueue();
  let value: OnOrOff = "off";
  let changes = 0;

  return {
    subscribe,
    current: () => value,
    async load() {
      const before = changes;
      const stored = await secureStore.read(key).then(normalize, () => value);
      // A choice that was made meanwhile is newer than what was read.
      if (changes === before) value = stored;
      notify();
      return value;
    },
    async set(chosen) {
      value = chosen;
      changes += 1;
      notify();
      await queue(() => secureStore.write(key, chosen)).catch(() => {});
      return chosen;
    },
  };
}

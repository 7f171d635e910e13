import { secureStore } from "#platform/device/secure-store.ts";
import { createStore } from "#shared/state/store.ts";
import { createTurns } from "#shared/state/turns.ts";
import { createTaskQueue } from "../session/task-queue.ts";

export interface StoredPreference<Value> {
  /** The default until it has been loaded. */
  current: () => Value;
  /** Never fails: when the device can't read it, the value stays as it is. */
  load: () => Promise<Value>;
  /** The same, unless something was chosen since the app began. */
  loadUnlessChosen: () => Promise<void>;
  /**
   * In force at once, and for as long as the app runs even when the device can't store it. Never
   * fails: `onRefused` hears that the next start won't know of it.
   */
  set: (value: Value, onRefused?: () => void) => Promise<Value>;
  subscribe: (listener: () => void) => () => void;
}

/** The name is what a stalled start is reported with. */
const known: { name: string; load: () => Promise<void> }[] = [];
let hasStarted = false;

/** All settings of this device, as the app starts. */
export function loadStoredPreferences(): { name: string; loading: Promise<void> }[] {
  hasStarted = true;
  return known.map(({ name, load }) => ({ name, loading: load() }));
}

/**
 * A setting of this device, which is read when the app starts. `parse` gets null when nothing is
 * stored, and so gives the default. When `format` gives null, the stored entry is removed.
 */
export function createStoredPreference<Value>(
  name: string,
  key: string,
  parse: (stored: string | null) => Value,
  format: (value: Value) => string | null = String,
): StoredPreference<Value> {
  // In a record of its own, so that listeners hear of every load and choice, even of the same value.
  const store = createStore({ value: parse(null) });
  const current = () => store.read().value;
  const choices = createTurns();
  const queue = createTaskQueue();
  let isChosen = false;

  async function load() {
    const isLatest = choices.note();
    const stored = await secureStore.read(key).then(parse, current);
    // A choice that was made meanwhile is newer than what was read.
    store.set({ value: isLatest() ? stored : current() });
    return current();
  }

  async function loadUnlessChosen() {
    if (!isChosen) await load();
  }

  known.push({ name, load: loadUnlessChosen });
  if (hasStarted) void loadUnlessChosen(); // its code came later, with a screen

  return {
    subscribe: store.subscribe,
    current,
    load,
    loadUnlessChosen,
    async set(chosen, onRefused) {
      isChosen = true;
      choices.cancel();
      store.set({ value: chosen });
      const text = format(chosen);
      const save = () => (text === null ? secureStore.remove(key) : secureStore.write(key, text));
      await queue(save).catch(() => onRefused?.());
      return chosen;
    },
  };
}

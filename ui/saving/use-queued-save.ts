import { useState, useSyncExternalStore } from "react";
import { createStore, type Store } from "#shared/state/store.ts";
import { createTurns } from "#shared/state/turns.ts";
import { useLatest } from "../hooks/use-latest.ts";
import { createQueuedSave, type QueuedSave, type QueuedSaveOptions } from "./queued-save.ts";

type SaveOptions<Value> = Omit<QueuedSaveOptions<Value>, "onChange" | "onSavingChange">;

interface SavedValue<Value> extends Pick<QueuedSave<Value>, "update" | "flush"> {
  shown: Store<Value>;
  /**
   * Call it before a load; the function that it returns takes the answer. One that overlapped a save
   * may hold the value from before it, and changes nothing.
   */
  expectLoaded: () => (loaded: Value) => void;
}

/** While they are being saved: the server would answer a new visit with the value from before. */
const running = new Map<string, unknown>();

/**
 * The value of a control that stores each change at once. It begins with `initial`. Whoever leaves and
 * comes back during a save finds it as they left it: `name` tells the app's values apart.
 */
export function useQueuedSave<Value>(name: string, initial: Value, options: SaveOptions<Value>) {
  const latest = useLatest(options);
  const [{ shown, ...saved }] = useState(
    () => runningValue<Value>(name) ?? createSavedValue(name, initial, latest),
  );
  return { value: useSyncExternalStore(shown.subscribe, shown.read), ...saved };
}

const runningValue = <Value>(name: string) =>
  // oxlint-disable-next-line typescript/no-unsafe-type-assertion -- the same name, the same kind of value
  running.get(name) as SavedValue<Value> | undefined;

function createSavedValue<Value>(
  name: string,
  initial: Value,
  latest: () => SaveOptions<Value>,
): SavedValue<Value> {
  const shown = createStore(initial);
  const changes = createTurns();
  const { update, flush, reset } = createQueuedSave(initial, {
    save: (value) => latest().save(value),
    onSaved: (value) => latest().onSaved?.(value),
    onError: (failure) => latest().onError(failure),
    equals: (one, other) => (latest().equals ?? Object.is)(one, other),
    onChange: shown.set,
    onSavingChange(isSaving) {
      changes.cancel();
      if (isSaving) running.set(name, saved);
      else if (running.get(name) === saved) running.delete(name);
    },
  });
  const saved: SavedValue<Value> = {
    shown,
    update,
    flush,
    expectLoaded() {
      const isUnchanged = changes.note();
      const before = runningValue<Value>(name);
      return (loaded) => {
        if (!isUnchanged()) return;
        // This or another open screen may be saving, or have saved meanwhile.
        const elsewhere = runningValue<Value>(name) ?? before;
        const value = elsewhere ? elsewhere.shown.read() : loaded;
        reset(value);
        shown.set(value);
      };
    },
  };
  return saved;
}

import { isConnectionFailure, isServerUnreachable } from "#shared/net/failures.ts";

export interface QueuedSaveOptions<Value> {
  save: (value: Value) => Promise<unknown>;
  /** Shows a value in the control. */
  onChange: (value: Value) => void;
  onError: (error: unknown) => void;
  onSaved?: (value: Value) => Promise<unknown> | void;
  onSavingChange?: (isSaving: boolean) => void;
  equals?: (one: Value, other: Value) => boolean;
}

export interface QueuedSave<Value> {
  /** Shows the value at once and stores it as soon as the save before it has ended. */
  update: (value: Value) => void;
  /** Waits until nothing is left to save. Fails when the last value could not be stored. */
  flush: () => Promise<void>;
  /** Takes a value that was just loaded as the stored one. Does nothing during a save. */
  reset: (value: Value) => void;
}

/** Behind a control that stores each change: one save at a time, of the latest value only. */
export function createQueuedSave<Value>(
  initial: Value,
  options: QueuedSaveOptions<Value>,
): QueuedSave<Value> {
  const { save, onChange, onError, onSaved, onSavingChange, equals = Object.is } = options;
  let saved = initial;
  /** False after a save without an answer, which the server may have stored or not. */
  let isSavedCertain = true;
  let desired = initial;
  let updates = 0;
  let isBusy = false;
  let failure: { error: unknown } | undefined;
  let drain: Promise<void> | undefined;

  async function saveAll() {
    isBusy = true;
    try {
      onSavingChange?.(true);
      let isGoingOn = true;
      while (isGoingOn && !(isSavedCertain && equals(desired, saved))) {
        isGoingOn = await saveLatest();
      }
    } finally {
      isBusy = false;
      onSavingChange?.(false);
    }
  }

  /** False when the latest value could not be stored and the control shows the stored one again. */
  async function saveLatest(): Promise<boolean> {
    const value = desired;
    const update = updates;
    try {
      await save(value);
    } catch (error) {
      if (isConnectionFailure(error) || isServerUnreachable(error)) isSavedCertain = false;
      if (updates !== update) return true;
      failure = { error };
      desired = saved;
      onChange(saved);
      onError(error);
      return false;
    }
    saved = value;
    isSavedCertain = true;
    try {
      await onSaved?.(value);
    } catch (error) {
      onError(error);
    }
    return true;
  }

  return {
    update(value) {
      updates += 1;
      desired = value;
      onChange(value);
      if (isBusy) return;
      failure = undefined;
      drain = saveAll();
    },
    async flush() {
      while (drain) {
        const current = drain;
        try {
          await current;
        } finally {
          if (drain === current) drain = undefined;
        }
      }
      if (failure) throw failure.error;
    },
    reset(value) {
      if (isBusy) return;
      desired = value;
      saved = value;
      isSavedCertain = true;
      failure = undefined;
    },
  };
}

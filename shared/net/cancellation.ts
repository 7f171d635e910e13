/** Resolves after the wait or as soon as the signal aborts, and never rejects. */
export function abortableDelay(milliseconds: number, signal?: AbortSignal): Promise<void> {
  return new Promise((resolve) => {
    if (signal?.aborted) {
      resolve();
      return;
    }
    const finish = () => {
      clearTimeout(timer);
      signal?.removeEventListener("abort", finish);
      resolve();
    };
    const timer = setTimeout(finish, milliseconds);
    signal?.addEventListener("abort", finish, { once: true });
  });
}

/** Aborts with the first of them, for the same reason. */
export function anySignal(signals: readonly AbortSignal[]): AbortSignal {
  if (typeof AbortSignal.any === "function") return AbortSignal.any([...signals]);
  const controller = new AbortController();
  const aborted = signals.find((signal) => signal.aborted);
  if (aborted) {
    controller.abort(aborted.reason);
    return controller.signal;
  }
  const listeners = signals.map((signal) => {
    const listener = () => {
      for (const remove of listeners) remove();
      controller.abort(signal.reason);
    };
    signal.addEventListener("abort", listener, { once: true });
    return () => signal.removeEventListener("abort", listener);
  });
  return controller.signal;
}

/** Only the waiting ends: the work itself goes on, and its late outcome is ignored. */
export function withAbort<Value>(
  work: Promise<Value>,
  signal: AbortSignal,
  fallback = "Request aborted.",
): Promise<Value> {
  return new Promise((resolve, reject) => {
    const abort = () => reject(signal.reason ?? new Error(fallback));
    if (signal.aborted) abort();
    else signal.addEventListener("abort", abort, { once: true });
    work.then(resolve, reject).finally(() => signal.removeEventListener("abort", abort));
  });
}

export interface Deadline {
  signal: AbortSignal;
  /** For when the work is done. It doesn't abort. */
  dispose: () => void;
}

/** Aborts after the time, with the text as the error's message, or when the parent does. */
export function requestDeadline(
  milliseconds: number,
  text: string,
  parent?: AbortSignal,
): Deadline {
  const controller = new AbortController();
  const abort = () => controller.abort(parent?.reason);
  if (parent?.aborted) abort();
  else parent?.addEventListener("abort", abort, { once: true });
  const timer = setTimeout(() => controller.abort(new Error(text)), milliseconds);
  return {
    signal: controller.signal,
    dispose() {
      clearTimeout(timer);
      parent?.removeEventListener("abort", abort);
    },
  };
}

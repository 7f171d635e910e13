export interface RefreshCoalescer {
  /** Settles when a run that began after this call has ended. */
  invalidate: () => Promise<void>;
  dispose: () => void;
}

/**
 * However often it is asked, `run` never overlaps itself, and no request goes unanswered. Requests
 * that come during `wait` share the first run.
 */
export function createRefreshCoalescer(
  run: () => Promise<unknown>,
  wait: () => Promise<unknown> = () => Promise.resolve(),
): RefreshCoalescer {
  let isInvalidated = false;
  let isDisposed = false;
  let drain: Promise<void> | undefined;

  async function runWhileInvalidated() {
    let failure: { error: unknown } | undefined;
    while (isInvalidated) {
      isInvalidated = false;
      failure = undefined;
      try {
        await run();
      } catch (error) {
        failure = { error };
      }
    }
    drain = undefined;
    if (failure) throw failure.error;
  }

  return {
    invalidate() {
      if (isDisposed) return Promise.resolve();
      isInvalidated = true;
      drain ??= wait().then(runWhileInvalidated);
      return drain;
    },
    dispose() {
      isDisposed = true;
      isInvalidated = false;
    },
  };
}

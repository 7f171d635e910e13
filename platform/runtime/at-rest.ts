/**
 * Resolves once the app has nothing to do, after so many milliseconds at the earliest. For what
 * nobody waits for: it would hold up what people do wait for.
 */
export const atRest = (afterMs: number): Promise<unknown> =>
  new Promise((resolve) => setTimeout(() => requestIdleCallback(resolve), afterMs));

/**
 * Resolves once the app has nothing to do, after so many milliseconds at the earliest. For what
 * nobody waits for: it would hold up what people do wait for.
 */
export const atRest = (afterMs: number): Promise<unknown> =>
  new Promise((resolve) => setTimeout(() => requestIdleCallback(resolve), afterMs));

/** Awaited before an `import()` that mustn't delay the first paint. A phone has no script to fetch. */
export const beforeExtraScript = (): Promise<unknown> => Promise.resolve();

/** Not every browser can tell when a page is at rest. Then the time alone has to do. */
export const atRest = (afterMs: number): Promise<unknown> =>
  new Promise((resolve) =>
    setTimeout(
      () => (typeof requestIdleCallback === "function" ? requestIdleCallback(resolve) : resolve(0)),
      afterMs,
    ),
  );

/** An effect that asks for a script can run before its screen is painted. */
export const beforeExtraScript = (): Promise<unknown> => atRest(0);

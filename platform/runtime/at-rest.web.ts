/** A slow device that draws moving avatars is never at rest. */
const LONGEST_WAIT_MS = 1000;

/** Not every browser can tell when a page is at rest. Then the time alone has to do. */
export const atRest = (afterMs: number): Promise<unknown> =>
  new Promise((resolve) =>
    setTimeout(() => {
      if (typeof requestIdleCallback !== "function") resolve(0);
      else requestIdleCallback(resolve, { timeout: LONGEST_WAIT_MS });
    }, afterMs),
  );

/** An effect that asks for a script can run before its screen is painted. */
export const beforeExtraScript = (): Promise<unknown> => atRest(0);

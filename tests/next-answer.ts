import { onTestFinished, vi } from "vitest";

/**
 * Gives the next call of a procedure this output, or what this promise brings, in place of the
 * service's: for answers that are stale or that the service never gives. Resolves when it is called.
 */
export function answerNext(procedure: string, output: unknown): Promise<void> {
  const realFetch = fetch;
  return new Promise((called) => {
    const spy = vi.spyOn(globalThis, "fetch").mockImplementation(async (address, init) => {
      if (typeof address !== "string" || !address.endsWith(procedure)) {
        return realFetch(address, init);
      }
      spy.mockRestore();
      called();
      return Response.json({ json: await output });
    });
    onTestFinished(() => spy.mockRestore());
  });
}

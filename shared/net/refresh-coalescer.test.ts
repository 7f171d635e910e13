/*
 * Drives the coalescer with runs that each test settles by hand, so that requests can come before,
 * during and after a run.
 */
import { expect, test } from "vitest";
import { createRefreshCoalescer } from "./refresh-coalescer.ts";

/** Each run waits until the test ends it. */
function manualRuns() {
  const runs: PromiseWithResolvers<void>[] = [];
  const coalescer = createRefreshCoalescer(() => {
    const run = Promise.withResolvers<void>();
    runs.push(run);
    return run.promise;
  });
  return { runs, coalescer };
}

test("a burst makes one run, and a request during a run one more", async () => {
  const { runs, coalescer } = manualRuns();
  const burst = [coalescer.invalidate(), coalescer.invalidate(), coalescer.invalidate()];
  // The first run starts in a microtask; without this turn `later` would join the burst instead of
  // coming during a run.
  await Promise.resolve();
  const later = coalescer.invalidate();
  expect(runs).toHaveLength(1);
  expect(new Set([...burst, later]).size).toBe(1);

  // The request during the run has set the flag again, so the loop forgets this error and goes
  // round once more.
  runs[0]!.reject(new Error("Only the last run counts"));
  await expect.poll(() => runs.length).toBe(2);
  runs[1]!.resolve();
  await later;
  expect(runs).toHaveLength(2);
});

test("the last run's failure is everyone's", async () => {
  const { runs, coalescer } = manualRuns();
  const refresh = coalescer.invalidate();
  await Promise.resolve();
  runs[0]!.reject(new Error("No"));
  await expect(refresh).rejects.toThrow("No");
});

test("nothing starts after the end", async () => {
  const { runs, coalescer } = manualRuns();
  const refresh = coalescer.invalidate();
  await Promise.resolve();
  void coalescer.invalidate();
  // This also withdraws the request made during the run, so the loop ends after the first.
  coalescer.dispose();
  runs[0]!.resolve();
  await refresh;
  await coalescer.invalidate();
  expect(runs).toHaveLength(1);
});

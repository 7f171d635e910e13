/** Takes one value. The name of a measure ends with its unit. */
export type Measure = () => number | Promise<number>;

/** The rows that one topic adds to the table, in their order. */
export type Measures = Record<string, Measure>;

/** How long it takes, in milliseconds. */
export function timeOf(work: () => unknown): number {
  const start = performance.now();
  work();
  return performance.now() - start;
}

/** The rows of one run, by their names. A name ends with its unit. */
export type Rows = Record<string, number>;

/** Takes the one value that it is named after, or several rows where getting there takes long. */
export type Measure = () => number | Promise<number | Rows>;

/** What one topic adds to the table, in its order. */
export type Measures = Record<string, Measure>;

/** How long it takes, in milliseconds. */
export function timeOf(work: () => unknown): number {
  const start = performance.now();
  work();
  return performance.now() - start;
}

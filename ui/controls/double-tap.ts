/** The second tap of a pair comes up to this much later. */
export const DOUBLE_TAP_MS = 700;

/** Whether a press was meant for the button that stood there before this one came, at `appearedAt`. */
export const isDoubleTap = (appearedAt: number): boolean =>
  performance.now() - appearedAt < DOUBLE_TAP_MS;

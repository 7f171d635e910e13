const DOUBLE_TAP_MS = 400;

/** Whether a press was meant for the button that stood there before this one came, at `appearedAt`. */
export const isDoubleTap = (appearedAt: number): boolean =>
  performance.now() - appearedAt < DOUBLE_TAP_MS;

/** Whoever presses again so soon hasn't seen what is there by now. */
export const UNSEEN_MS = 400;
/** The second press lands nearer to the first, and the middle of the next control lies further off. */
export const NEAR = 24;

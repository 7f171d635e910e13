/** Leaves a screen that looks like a sheet with the Escape key. A phone has its back gesture. */
export const useEscape = (_leave: (() => void) | undefined): void => {};

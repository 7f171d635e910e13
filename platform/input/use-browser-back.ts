/** A phone tells its own back action to a `Modal` and to `useBackAction`. */
export const useBrowserBack = (_stepBack: (() => void) | undefined): void => {};

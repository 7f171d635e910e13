/**
 * Call it before fetching a script whose component will replace something pressable. The function
 * returned resolves once no press is under way. A phone has its scripts before anyone can press.
 */
export const watchPresses = (): (() => Promise<void>) => async () => {};

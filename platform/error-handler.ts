export type ErrorHandler = (error: unknown, isFatal?: boolean) => void;

/** Where errors that nobody caught arrive. */
export interface GlobalErrorHandler {
  get(): ErrorHandler;
  set(handler: ErrorHandler): void;
}

interface ErrorUtils {
  getGlobalHandler(): ErrorHandler;
  setGlobalHandler(handler: ErrorHandler): void;
}

/** Undefined where the toolkit has none. */
export function globalErrorHandler(): GlobalErrorHandler | undefined {
  const { ErrorUtils: utils } = globalThis as { ErrorUtils?: ErrorUtils };
  if (!utils) return undefined;
  return {
    get: () => utils.getGlobalHandler(),
    set: (handler) => utils.setGlobalHandler(handler),
  };
}

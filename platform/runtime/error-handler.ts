export type ErrorHandler = (error: unknown, isFatal?: boolean) => void;

/** Where errors that nobody caught arrive. */
export interface GlobalErrorHandler {
  get(): ErrorHandler;
  set(handler: ErrorHandler): void;
}

/** Undefined where the toolkit has none. */
export function globalErrorHandler(): GlobalErrorHandler | undefined {
  if (typeof ErrorUtils === "undefined") return undefined;
  return {
    get: () => ErrorUtils.getGlobalHandler(),
    set: (handler) => ErrorUtils.setGlobalHandler(handler),
  };
}

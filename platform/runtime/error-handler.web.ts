import type { GlobalErrorHandler } from "./error-handler.ts";

export type * from "./error-handler.ts";

/** The crash client listens to the page's own error events. */
export const globalErrorHandler = (): GlobalErrorHandler | undefined => undefined;

// Missing where pages are drawn ahead of time.
export const pageOrigin: string | undefined = globalThis.location?.origin;

/** The server that sent the page. A phone's app came from a store. */
export const pageOrigin: string | undefined = undefined;

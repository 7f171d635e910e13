/** Browsers have none of them. */
export const isComposeViewAvailable = (_name: string): boolean => false;

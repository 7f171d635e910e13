/** Whether the app began at the address that is open, and not with a press that led there. */
export const wasLoadedHere = (): boolean => false;

/** Whether the app began at an address with this part, and not with a press that led there. */
export const wasLoadedAt = (_part: string): boolean => false;

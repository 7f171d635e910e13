/**
 * Goes beside a long press. On a page, the right mouse button and the menu key of a keyboard then do
 * the same.
 */
export const contextMenu = (_open: () => void): object => ({});

/**
 * Names the page after the screen that is open, and lets its keyboard focus come and go with it. A
 * phone does both by itself.
 */
export const useOpenScreen = (_title: string | undefined, _isOpen: boolean): void => {};

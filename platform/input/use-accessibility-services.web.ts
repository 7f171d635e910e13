/** A page has no lists of actions: there the keyboard opens the menus themselves. */
export const useAccessibilityServices = (): boolean => false;

/** A page isn't told. */
export const useScreenReader = (): boolean => false;

export const hasAccessibilityActions: boolean = false;

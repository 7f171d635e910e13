/** A page has no lists of actions: there the keyboard opens the menus themselves. */
export const useAccessibilityServices = (): boolean => false;

export const hasAccessibilityActions: boolean = false;

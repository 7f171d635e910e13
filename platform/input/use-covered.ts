/**
 * Whether the keys belong to something above a foreign page, whose scripts could take the focus and
 * with it what is typed there. On a phone no page gets the keyboard by itself.
 */
export const useCovered = (_isScreenFocused: boolean): boolean => false;

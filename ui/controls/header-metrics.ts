/** Of the thread's header: the least height of a control, and how far its title grows. */
export const HEADER_CONTROL_SIZE = 44;
export const HEADER_TITLE_MAX_FONT_SCALE = 1.35;

/** Every branch that this guards is for another platform. */
export const iosAtLeast = (_version: number): boolean => false;

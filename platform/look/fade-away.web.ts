/**
 * It is gone at once: what comes in its place already moves the list. To be ready for a fade, the
 * library would measure the page each time that the view is drawn.
 */
export const fadeAway = (_duration: number): undefined => undefined;

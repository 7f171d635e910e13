/**
 * A ref for a view that can be lifted and dragged: while it is held, the finger doesn't scroll. On
 * a phone the gesture sees to that by itself.
 */
export const useHeldTouch = (_isHeld: boolean): ((view: unknown) => void) | undefined => undefined;

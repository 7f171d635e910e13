/** In the window. */
export interface Point {
  x: number;
  y: number;
}

/** Where the last press was, so that a menu can open there. On a phone a menu is a sheet. */
export const pressedPoint = (): Point | undefined => undefined;

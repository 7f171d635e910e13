import type { Point } from "./pressed-point.ts";

export type * from "./pressed-point.ts";

let last: Point | undefined;

export function notePoint({ clientX: x, clientY: y }: MouseEvent): void {
  last = { x, y };
}

export const pressedPoint = (): Point | undefined => last;

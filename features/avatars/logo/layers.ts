import type { ReactNode } from "react";
import type { LogoFrame } from "#shared/avatars/logo/pose.ts";

/** The parts of the mascot that move. Each is a still drawing of the whole square in a view. */
export type LayerName =
  | "figure"
  | "eyes"
  | "reading line"
  | "left keys"
  | "right keys"
  | "pointer"
  | "selection";

/** Puts a drawing into its view: a plain one for a still mascot, an animated one otherwise. */
export type WrapLayer = (name: LayerName, drawing: ReactNode) => ReactNode;

export const EYE_LINE = 49;
/** The figure breathes about this line. */
const WAIST_LINE = 84;

/** A view is scaled about its middle. So far it has to move for another line to keep its place. */
function keep(line: number, scale: number): number {
  "worklet";
  return (line - 50) * (1 - scale);
}

export function layerStyle(name: LayerName, frame: LogoFrame, size: number) {
  "worklet";
  const unit = size / 100;
  const shift = (x: number, y: number) => [{ translateX: x * unit }, { translateY: y * unit }];
  switch (name) {
    case "figure": {
      const scale = frame.bodyScale;
      return { transform: [...shift(0, frame.bodyY + keep(WAIST_LINE, scale)), { scale }] };
    }
    case "eyes": {
      const scaleY = frame.lid * frame.blink;
      return { transform: [...shift(frame.eyeX, frame.eyeY + keep(EYE_LINE, scaleY)), { scaleY }] };
    }
    case "reading line":
      return { transform: shift(frame.pageX, frame.pageY) };
    case "left keys":
      return { opacity: frame.keyLeft, transform: shift(0, frame.keyLeftY) };
    case "right keys":
      return { opacity: frame.keyRight, transform: shift(0, frame.keyRightY) };
    case "pointer":
      return { transform: shift(frame.pointerX, frame.pointerY) };
    case "selection":
      break;
  }
  return { opacity: frame.selection };
}

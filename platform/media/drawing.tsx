import type { ComponentType } from "react";
import Svg, { Path } from "react-native-svg";

export interface DrawnPath {
  d: string;
  fill: string;
  stroke?: string | undefined;
  strokeWidth?: number | undefined;
}

export interface DrawingProps {
  /** The side of the square, in points. */
  size: number;
  viewBox: string;
  /** From the back to the front. */
  paths: readonly DrawnPath[];
}

/** A still picture made of plain paths. It says nothing to a screen reader. */
export const Drawing: ComponentType<DrawingProps> = ({ size, viewBox, paths }) => (
  <Svg width={size} height={size} viewBox={viewBox}>
    {paths.map((path) => (
      <Path key={path.d} {...path} />
    ))}
  </Svg>
);

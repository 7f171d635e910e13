import type { ComponentType } from "react";
import Svg, { Path, SvgXml } from "react-native-svg";

export interface DrawnPath {
  d: string;
  fill: string;
  stroke?: string | undefined;
  strokeWidth?: number | undefined;
  strokeLinecap?: "round";
  strokeLinejoin?: "round";
  opacity?: number;
  /** As SVG writes it: "rotate(4)". */
  transform?: string;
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

export interface VectorPictureProps {
  size: number;
  /** A whole SVG document, and one of the app's own. The ids in it are seen by no other. */
  markup: string;
}

/** A still picture that needs more than paths: gradients, clips and masks. */
export const VectorPicture: ComponentType<VectorPictureProps> = ({ size, markup }) => (
  <SvgXml xml={markup} width={size} height={size} />
);

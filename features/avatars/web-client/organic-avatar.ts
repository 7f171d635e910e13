/*
 * Turns a stored avatar value into what a drawing needs: one index picks both the geometry and the
 * finished outline, so those two lists must have the same order, and the color of the eyes follows
 * from that of the body.
 */
import {
  organicBodyColor,
  organicEyeColor,
  parseOrganicShapeIndex,
} from "../library/organic-value.ts";
import { ORGANIC_SHAPE_PATHS, ORGANIC_SHAPES, type OrganicShape } from "./organic-shapes.ts";

/** What a drawing needs. */
export interface ResolvedOrganicAvatar {
  kind: "image" | "shape";
  shapeIndex: number;
  shape: OrganicShape;
  tilt: number;
  /** The outline of the body. */
  d: string;
  color: string;
  eyeColor: string;
  imageUrl?: string;
}

export function resolveOrganicAvatar(value?: string | null, identity = ""): ResolvedOrganicAvatar {
  const shapeIndex = parseOrganicShapeIndex(value, identity);
  const shape = ORGANIC_SHAPES[shapeIndex]!;
  const color = organicBodyColor(value);
  const d = ORGANIC_SHAPE_PATHS[shapeIndex]!;
  const body = { shapeIndex, shape, tilt: shape.tilt, d, color, eyeColor: organicEyeColor(color) };
  // A photo keeps its shape and colors too, so it can also be drawn as a figure.
  return value?.startsWith("data:image/")
    ? { kind: "image", ...body, imageUrl: value }
    : { kind: "shape", ...body };
}

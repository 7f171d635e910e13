/*
 * Reads a stored avatar value, which may be a color, a color with "::shape_" and a number, or a
 * photo as a data address, and works out what a drawing needs. resolveOrganicAvatar settles the
 * shape first, because a photo gets one too, and then the colors. withOrganicShape goes the other
 * way and writes a value that parseOrganicShapeIndex can read back. Nothing is remembered between
 * calls.
 */
import { shippedHash } from "#shared/avatars/hash.ts";
import { channelsOf } from "#shared/avatars/contrast.ts";
import {
  ORGANIC_SHAPE_COUNT,
  ORGANIC_SHAPE_PATHS,
  ORGANIC_SHAPES,
  type OrganicShape,
} from "./organic-shapes.ts";

export { shippedHash as fnv1a32 } from "#shared/avatars/hash.ts";

export const DEFAULT_ORGANIC_COLOR = "#FF2D79";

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

const separator = "::shape_";

/** The shape that the stored avatar value names, else one that follows from the bot's identity. */
export function parseOrganicShapeIndex(value?: string | null, identity = ""): number {
  if (!value?.includes(separator)) {
    // The identity goes before the value, so a bot with an id keeps its shape when its color
    // changes. An empty identity counts as none.
    return shippedHash(identity || value || "agent") % ORGANIC_SHAPE_COUNT;
  }
  const digits = value.split(separator)[1] ?? "";
  const shape = /^[0-9]+$/.test(digits) ? Number(digits) : 0;
  // A number too long to be held exactly gives shape 0. Others wrap round: with 8 shapes,
  // "::shape_11" means shape 3.
  return Number.isSafeInteger(shape) ? shape % ORGANIC_SHAPE_COUNT : 0;
}

/** Dark eyes on bright bodies. */
export function organicEyeColor(color: string): string {
  if (!/^#?(?:[\da-f]{3}|[\da-f]{6})$/i.test(color)) return "#FFFFFF";
  const [red, green, blue] = channelsOf(color);
  // Green weighs the most, as it looks the brightest. "#FFFF00" comes to about 0.93 and gets dark
  // eyes, while "#FF2D79" comes to about 0.37 and gets white ones.
  const luma = (0.2126 * red + 0.7152 * green + 0.0722 * blue) / 255;
  return luma > 0.72 ? "#1C1C1E" : "#FFFFFF";
}

export function resolveOrganicAvatar(value?: string | null, identity = ""): ResolvedOrganicAvatar {
  const shapeIndex = parseOrganicShapeIndex(value, identity);
  const shape = ORGANIC_SHAPES[shapeIndex]!;
  const body = { shapeIndex, shape, tilt: shape.tilt, d: ORGANIC_SHAPE_PATHS[shapeIndex]! };
  if (value?.startsWith("data:image/")) {
    const colors = { color: DEFAULT_ORGANIC_COLOR, eyeColor: "#FFFFFF" };
    return { kind: "image", ...body, ...colors, imageUrl: value };
  }
  const stored = value?.split(separator)[0] ?? "";
  // The "#" is required here, though organicEyeColor can do without it. A color name such as "red"
  // therefore ends up as the default color.
  const isColor = /^#(?:[\da-f]{3}|[\da-f]{6})$/i.test(stored);
  const color = isColor ? stored : DEFAULT_ORGANIC_COLOR;
  return { kind: "shape", ...body, color, eyeColor: organicEyeColor(color) };
}

/** The stored avatar value with another shape. */
export function withOrganicShape(value: string | null | undefined, shape: number): string {
  const color = value?.split(separator)[0] || DEFAULT_ORGANIC_COLOR;
  const whole = Number.isFinite(shape) ? Math.trunc(shape) : 0;
  // A remainder keeps the sign of its number, so the count is added before the second one. With 8
  // shapes, -1 becomes 7 and 9 becomes 1.
  const index = ((whole % ORGANIC_SHAPE_COUNT) + ORGANIC_SHAPE_COUNT) % ORGANIC_SHAPE_COUNT;
  return `${color}${separator}${index}`;
}

// What a stored avatar value says about a bot of the library look. Apart from organic-shapes.ts,
// which computes all outlines as it loads: the app's first screen has no time for that.
import { channelsOf, isHexColor } from "#shared/avatars/contrast.ts";
import { shippedHash } from "#shared/avatars/hash.ts";

export const ORGANIC_SHAPE_COUNT = 8;
export const DEFAULT_ORGANIC_SHAPE_INDEX = 0;
export const DEFAULT_ORGANIC_COLOR = "#FF2D79";
export const ORGANIC_STEM_COLOR = "#231F20";

const separator = "::shape_";

/** The shape that the stored avatar value names, else one that follows from the bot's identity. */
export function parseOrganicShapeIndex(value?: string | null, identity = ""): number {
  if (!value?.includes(separator)) {
    return shippedHash(identity || value || "agent") % ORGANIC_SHAPE_COUNT;
  }
  const digits = value.split(separator)[1] ?? "";
  const shape = /^[0-9]+$/.test(digits) ? Number(digits) : 0;
  return Number.isSafeInteger(shape) ? shape % ORGANIC_SHAPE_COUNT : 0;
}

/** Dark eyes on bright bodies. */
export function organicEyeColor(color: string): string {
  if (!/^#?(?:[\da-f]{3}|[\da-f]{6})$/i.test(color)) return "#FFFFFF";
  const [red, green, blue] = channelsOf(color);
  const luma = (0.2126 * red + 0.7152 * green + 0.0722 * blue) / 255;
  return luma > 0.72 ? "#1C1C1E" : "#FFFFFF";
}

/** What stands before the shape number, unchecked. */
export const colorPartOf = (value?: string | null): string => value?.split(separator)[0] ?? "";

export function organicBodyColor(value?: string | null): string {
  const color = colorPartOf(value);
  return isHexColor(color) ? color : DEFAULT_ORGANIC_COLOR;
}

/** Any number names a place in a list: they are counted round and round. */
export const wrappedIndex = (number: number, count: number): number =>
  Number.isFinite(number) ? ((Math.trunc(number) % count) + count) % count : 0;

/** The stored avatar value with another shape. */
export function withOrganicShape(value: string | null | undefined, shape: number): string {
  const color = colorPartOf(value) || DEFAULT_ORGANIC_COLOR;
  return `${color}${separator}${wrappedIndex(shape, ORGANIC_SHAPE_COUNT)}`;
}

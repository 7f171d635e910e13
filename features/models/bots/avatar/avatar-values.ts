/*
 * Reads the colour and the shape out of an avatar value and replaces one while keeping the other.
 * The writers build on the readers, so they share their fallbacks.
 */
import { parseBotAvatarValue } from "#contract/avatar-value.ts";
import { BOT_COLORS } from "#contract/bot-colors.ts";

/** A photo has no colour, and gets the first one. */
export function avatarColor(value: string): string {
  const parsed = parseBotAvatarValue(value);
  return "color" in parsed ? parsed.color : BOT_COLORS[0];
}

export function avatarShape(value: string): number | null {
  const parsed = parseBotAvatarValue(value);
  return parsed.kind === "shape" ? parsed.shapeIndex : null;
}

export const isAvatarPhoto = (value: string): boolean =>
  parseBotAvatarValue(value).kind === "image";

/**
 * A photo has no shape, so it is replaced by the bare colour.
 */
export function withAvatarColor(value: string, color: string): string {
  const shape = avatarShape(value);
  return shape === null ? color : `${color}::shape_${shape}`;
}

export const withAvatarShape = (value: string, shape: number): string =>
  `${avatarColor(value)}::shape_${shape}`;

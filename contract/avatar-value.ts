/**
 * The text that says how a bot looks, for whoever draws it. Apart from the schemas in avatar.ts, so
 * that the first screen loads no validation.
 */

export const BOT_AVATAR_SETS = ["organic", "tovela", "library"] as const;

/** The family of looks that draws a bot's avatar. */
export type BotAvatarSet = (typeof BOT_AVATAR_SETS)[number];

export const DEFAULT_NEW_BOT_AVATAR_SET: BotAvatarSet = "library";
export const BOT_AVATAR_SHAPE_COUNT = 8;
export const BOT_AVATAR_VALUE_MAX_LENGTH = 200_000;

const separator = "::shape_";
const color = /^#(?:[0-9a-fA-F]{3}|[0-9a-fA-F]{6})$/;
const colorWithShape = /^#(?:[0-9a-fA-F]{3}|[0-9a-fA-F]{6})::shape_\d+$/;
const image = /^data:image\/(?:png|jpeg|webp|gif);base64,[A-Za-z0-9+/]+={0,2}$/;

export function isBotAvatarValue(value?: string | null): boolean {
  if (!value || value.length > BOT_AVATAR_VALUE_MAX_LENGTH) return false;
  return color.test(value) || colorWithShape.test(value) || image.test(value);
}

export type ParsedBotAvatarValue =
  | { kind: "image"; imageUrl: string }
  | { kind: "color"; color: string }
  | { kind: "shape"; color: string; shapeIndex: number }
  | { kind: "other"; raw: string };

/** Looser than the check above, so that whatever is stored can be drawn. */
export function parseBotAvatarValue(value: string): ParsedBotAvatarValue {
  if (value.startsWith("data:image/")) return { kind: "image", imageUrl: value };
  if (!value.includes(separator)) {
    return color.test(value) ? { kind: "color", color: value } : { kind: "other", raw: value };
  }
  const [first = "", number = ""] = value.split(separator);
  const shape = /^[0-9]+$/.test(number) ? Number(number) : 0;
  const shapeIndex = Number.isSafeInteger(shape) ? shape % BOT_AVATAR_SHAPE_COUNT : 0;
  return { kind: "shape", color: first || "#F97316", shapeIndex };
}

export function resolveBotAvatarSet(set?: string | null): BotAvatarSet {
  return set === "tovela" || set === "library" ? set : "organic";
}

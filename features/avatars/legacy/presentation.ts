/*
 * Parses a stored avatar value and, if it names a shape, adds the outline and the eye color needed
 * to draw it, while the other kinds pass through as parsed.
 */
import { parseBotAvatarValue, type ParsedBotAvatarValue } from "#contract/avatar-value.ts";
import { resolvePersonaColorDef } from "#shared/avatars/bot-colors.ts";
import { shippedBotAvatarShapePath } from "#shared/avatars/shapes.ts";

type Parsed<Kind> = Extract<ParsedBotAvatarValue, { kind: Kind }>;

export type BotAvatarPresentation =
  | Parsed<"image">
  | Parsed<"color">
  | Parsed<"other">
  | (Parsed<"shape"> & { shapePath: string; eyeColor: string });

/** What a stored avatar value stands for in the legacy look. */
export function mobileBotAvatarPresentation(value: string): BotAvatarPresentation {
  const avatar = parseBotAvatarValue(value);
  if (avatar.kind !== "shape") return avatar;
  // The identity is a fixed text, so the bot's own id has no say in the eye color. The body keeps
  // the color that was parsed.
  const { eyeColor } = resolvePersonaColorDef("preview", avatar.color);
  return { ...avatar, shapePath: shippedBotAvatarShapePath(avatar.shapeIndex), eyeColor };
}

import { processColor } from "react-native";
import type { DrawnPath } from "#platform/media/drawing.tsx";
import {
  avatarIdentitySeed,
  ORGANIC_AVATAR_FAMILY_COUNT,
  organicAvatarPath,
} from "#shared/avatars/blob.ts";
import { DEFAULT_BOT_AVATAR_COLOR, resolvePersonaColorDef } from "#shared/avatars/bot-colors.ts";
import { contrastRatio, isHexColor } from "#shared/avatars/contrast.ts";
import { SHIPPED_BOT_AVATAR_CENTER, SHIPPED_BOT_AVATAR_VIEWBOX } from "#shared/avatars/shapes.ts";
import { botEyeColor } from "#ui/theme/bot-palette.ts";
import type { Appearance } from "#ui/theme/tokens.ts";
import { bodyPath, ellipsePath, roundedRectPath } from "../paths.ts";
import { mobileBotAvatarPresentation } from "./presentation.ts";

/** A shipped shape or a blob, at rest and in its own units. */
export interface LegacyFigure {
  /** Where its square begins on both axes, and how long its side is. */
  corner: number;
  side: number;
  body: DrawnPath;
  eyes: DrawnPath;
  /** The line towards which the eyes close. */
  eyeLine: number;
  /** The share of a glance that its eyes go along with. */
  eyeReach: number;
}

const [shapeCorner = 0, , SHAPE_UNITS = 0] = SHIPPED_BOT_AVATAR_VIEWBOX.split(" ").map(Number);
const shapeEyeLine = SHIPPED_BOT_AVATAR_CENTER - 8;
const shapeEyes = [-29, 29]
  .map((x) => ellipsePath(SHIPPED_BOT_AVATAR_CENTER + x, shapeEyeLine, 10, 7))
  .join("");
const blobEyes = [-14, 7].map((x) => roundedRectPath(x, -12, 7, 24, 3.5)).join("");

// With a full glance the eyes would leave a narrow body, such as the wedge or the mushroom. These
// are the largest shares that keep them inside in every clip, by shape number and by blob family.
const shapeEyeReach = [1, 0.45, 1, 1, 1, 1, 0.6, 0.85];
const blobEyeReach = [0.65, 0.45, 0.8, 0.7, 0.65, 1, 0.7, 0.6, 0.95, 0.2];

/** The shape that the value names, else the blob of the bot's identity. */
export function legacyFigure(
  value: string,
  identity: string | undefined,
  size: number,
  appearance: Appearance,
): LegacyFigure {
  const avatar = mobileBotAvatarPresentation(value);
  const fill = drawableColor("color" in avatar ? avatar.color : value, identity);
  if (avatar.kind === "shape") {
    return {
      corner: shapeCorner,
      side: SHAPE_UNITS,
      body: bodyPath(avatar.shapePath, fill, SHAPE_UNITS / size, appearance),
      eyes: { d: shapeEyes, fill: visibleOn(fill, avatar.eyeColor) },
      eyeLine: shapeEyeLine,
      eyeReach: shapeEyeReach[avatar.shapeIndex]!,
    };
  }
  const seed = avatarIdentitySeed(identity || value || DEFAULT_BOT_AVATAR_COLOR);
  const transform = `rotate(${(seed % 9) - 4})`;
  return {
    corner: -60,
    side: 120,
    body: bodyPath(organicAvatarPath(seed), fill, 120 / size, appearance),
    eyes: { d: blobEyes, fill: visibleOn(fill, botEyeColor), transform },
    eyeLine: 0,
    eyeReach: blobEyeReach[seed % ORGANIC_AVATAR_FAMILY_COUNT]!,
  };
}

export const viewBoxOf = ({ corner, side }: LegacyFigure) => `${corner} ${corner} ${side} ${side}`;

/** A text that is no color would be drawn black, or not at all. */
const drawableColor = (text: string, identity = ""): string =>
  processColor(text) == null ? resolvePersonaColorDef(identity, text).hex : text;

/** A dark body would have no face. */
const visibleOn = (fill: string, eyeColor: string): string =>
  isHexColor(fill) && contrastRatio(fill, eyeColor) < 3 ? "#FFFFFF" : eyeColor;

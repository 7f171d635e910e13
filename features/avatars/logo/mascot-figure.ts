/*
 * Turns a bot's color into the mascot's body markup and eye path, both for a square of 100 units,
 * and tells whether a bot gets the mascot at all. Body and eyes are made apart because the eyes
 * move in a layer of their own.
 */
import { parseBotAvatarValue } from "#contract/avatar-value.ts";
import type { DrawnPath } from "#platform/media/drawing.tsx";
import { contrastRatio } from "#shared/avatars/contrast.ts";
import { logoBodyMarkup } from "#shared/avatars/logo/body-markup.ts";
import { LOGO_BODY_PATH, logoAvatarPaint } from "#shared/avatars/logo/paint.ts";
import type { LogoAvatarTraits } from "#shared/avatars/logo/traits.ts";
import { botEyeColor } from "#ui/theme/bot-palette.ts";
import type { Appearance, DesignTokens } from "#ui/theme/tokens.ts";
import { bodyPath, ellipsePath } from "../paths.ts";
import { EYE_LINE } from "./layers.ts";

/** The corners of its plate, as a share of the plate's side. */
export const MASCOT_CORNER = 0.23;

/** A photo or a shipped shape of its own takes the mascot's place. */
export function isMascot(avatarSet: string | undefined, color: string): boolean {
  const { kind } = parseBotAvatarValue(color);
  return avatarSet === "tovela" && kind !== "image" && kind !== "shape";
}

/** As `logoBodyMarkup`, in the bot's own color. */
export function mascotBody(
  { color, originalOrange }: Pick<LogoAvatarTraits, "color" | "originalOrange">,
  size: number,
  appearance: Appearance,
): string {
  // One point is 100 / size units: at size 50 an edge is 2 units wide.
  const { stroke, strokeWidth } = bodyPath(LOGO_BODY_PATH, color, 100 / size, appearance);
  // This goes into markup, hence the attribute's hyphenated name. Without a stroke, no edge is
  // passed.
  const edge = stroke ? { stroke, "stroke-width": strokeWidth } : undefined;
  return logoBodyMarkup(logoAvatarPaint(color, originalOrange), edge);
}

/**
 * Both eyes lie 9.5 units from the middle and are centered on the line about which a blink scales
 * them.
 */
const eyes = [40.5, 59.5].map((x) => ellipsePath(x, EYE_LINE, 5.2, 8)).join("");

export const mascotEyes = (color: string, tokens: DesignTokens): DrawnPath => ({
  d: eyes,
  fill: eyeColorOn(color, tokens),
});

function eyeColorOn(color: string, { foreground, background }: DesignTokens): string {
  // Below a contrast of 3.5 the better of the two theme colors wins, and a tie goes to the
  // foreground.
  if (contrastRatio(color, botEyeColor) >= 3.5) return botEyeColor;
  return contrastRatio(color, foreground) >= contrastRatio(color, background)
    ? foreground
    : background;
}

import type { LogoAvatarActivity } from "../../thread/activity.ts";
import { resolvePersonaColorDef } from "../bot-colors.ts";
import { contrastRatio, hexOf } from "../contrast.ts";
import { shippedHash, shippedRandom } from "../hash.ts";

/** Every period divides it: after so long, all of a mascot's motion begins again. */
export const LOGO_AVATAR_LOOP_MS = 24_000;

/** What makes one bot's mascot differ from the next, the same on every device. */
export interface LogoAvatarTraits {
  color: string;
  originalOrange: boolean;
  blinkMs: number;
  /** How often it blinks in that time. */
  blinkVariant: "three" | "four";
  blinkDelayMs: number;
  /** The share of its period by which every loop is ahead. */
  phase: number;
  /** Mirrors the glances to the side. */
  side: 1 | -1;
  energy: number;
  /** In milliseconds. */
  periods: Record<LogoAvatarActivity, number>;
}

export function logoAvatarTraits(identity: string, color?: string): LogoAvatarTraits {
  // The other clients draw in this order too.
  const draw = shippedRandom(shippedHash(`logo-avatar/v2/${identity}`));
  const blinkVariant = draw() < 0.5 ? "three" : "four";
  const blinkDelayMs = -Math.round(draw() * LOGO_AVATAR_LOOP_MS * 1000) / 1000;
  const pace = Math.floor(draw() * 3);
  const phase = draw();
  const side = draw() > 0.5 ? 1 : -1;
  const energy = 0.92 + draw() * 0.16;
  const persona = resolvePersonaColorDef(identity, color || seededLogoAvatarColor(identity));
  const calm = [4000, 4800, 6000][pace]!;
  return {
    color: persona.hex,
    originalOrange: persona.id === "orange",
    blinkMs: LOGO_AVATAR_LOOP_MS,
    blinkVariant,
    blinkDelayMs,
    phase,
    side,
    energy,
    periods: {
      idle: LOGO_AVATAR_LOOP_MS,
      working: calm,
      reading: calm,
      writing: [1200, 1500, 2000][pace]!,
      thinking: 6000,
      computer: 6000,
      waiting: calm,
      error: calm,
    },
  };
}

/** For a bot that has no color: any hue, made light enough for dark eyes. */
export function seededLogoAvatarColor(id: string): string {
  const draw = shippedRandom(shippedHash(`logo-avatar/color/v1/${id}`));
  const hue = draw() * 6;
  const saturation = 0.65 + draw() * 0.2;
  for (let lightness = 0.54 + draw() * 0.1; ; lightness += 0.01) {
    const color = colorOfHue(hue, saturation, lightness);
    if (contrastRatio(color, "#141414") >= 7 || lightness >= 0.85) return color;
  }
}

/** The hue is in sixths of the circle. */
function colorOfHue(hue: number, saturation: number, lightness: number): string {
  const x = 1 - Math.abs((hue % 2) - 1);
  // oxfmt-ignore
  const weights = [[1, x, 0], [x, 1, 0], [0, 1, x], [0, x, 1], [x, 0, 1], [1, 0, x]][Math.floor(hue)]!;
  const chroma = (1 - Math.abs(2 * lightness - 1)) * saturation;
  const least = lightness - chroma / 2;
  return hexOf(weights.map((weight) => (weight * chroma + least) * 255)).toUpperCase();
}

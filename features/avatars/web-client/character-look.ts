import { isHexColor, scaledColor, whitenedColor } from "#shared/avatars/contrast.ts";

/** What all characters have in common. Lengths are those of their square of 100 by 100. */
export const CHARACTER_LOOK = {
  light: 1.16,
  shadow: 0.74,
  deep: 0.42,
  rimMix: 0.62,
  body: { cx: 58, cy: 30, r: 82 },
  /** The shaded body lies so far beside its outline, which leaves a bright rim. */
  rimShift: { x: 1.3, y: 1.9 },
  floor: { cx: 50, cy: 100, rx: 56, ry: 38, opacity: 0.4 },
  gloss: { cx: 34, cy: 23, rx: 15, ry: 7.5, angle: -28, opacity: 0.6 },
  eye: { rx: 8, ry: 9.6, pupil: 5, ink: "#17171a" },
  /** The two lights in a pupil, from its middle. */
  glint: { x: 1.9, y: -2.1, r: 1.9 },
  spark: { x: -1.8, y: 2.1, r: 0.9, opacity: 0.7 },
  /** From the eye, outwards and down. */
  cheek: { dx: 9, dy: 11, rx: 5.2, ry: 3.2, color: "#ff8fa8", opacity: 0.55 },
  mark: { color: "#ffffff", opacity: 0.3 },
  mouthWidth: 2.4,
} as const;

export type CharacterPaint = Record<"base" | "light" | "shadow" | "deep" | "rim", string>;

/** A color that can't be computed with, such as a name, stands for all five. */
export function characterPaint(base: string): CharacterPaint {
  if (!isHexColor(base)) return { base, light: base, shadow: base, deep: base, rim: base };
  return {
    base: scaledColor(base, 1),
    light: scaledColor(base, CHARACTER_LOOK.light),
    shadow: scaledColor(base, CHARACTER_LOOK.shadow),
    deep: scaledColor(base, CHARACTER_LOOK.deep),
    rim: whitenedColor(base, CHARACTER_LOOK.rimMix),
  };
}

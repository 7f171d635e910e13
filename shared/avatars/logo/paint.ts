import { scaledColor, whitenedColor } from "../contrast.ts";

/**
 * The mascot's outlines, in a square of 100 by 100. The dome follows the ellipse of `rimUpper` and
 * the flanks those of `rimLeft` and `rimRight`: an edge that leaves them loses its rim light.
 */
export const LOGO_BODY_PATH =
  "M-1.759 76.33C3.5 70.5 7.302 63.716 10.602 56.566C13.902 49.416 15.113 41.397 17.063 33.747" +
  "C19.013 26.097 22.815 18.735 28.465 13.175C34.115 7.615 42.032 4.183 50.032 4.183" +
  "C58.032 4.183 65.931 7.561 71.581 13.121C77.231 18.681 80.995 26.082 82.945 33.732" +
  "C84.895 41.382 86.102 49.393 89.402 56.543C92.702 63.693 96.5 70.5 101.767 76.305L108 108H-8Z";
export const LOGO_LEFT_HAND_PATH = "M-2 74C7 66.5 21.5 70 26 83C29 91.667 26 101 19 107H-2Z";
export const LOGO_RIGHT_HAND_PATH = "M102 73C93 65.8 78.5 70 74 83C71 91.667 74 101 81 107H102Z";

/** The attributes of a radial gradient. Without units they are shares of the shape that it fills. */
export interface LogoLight {
  cx: string | number;
  cy: string | number;
  r: string | number;
  gradientUnits?: "userSpaceOnUse";
  gradientTransform?: string;
}

const ellipse = (rx: number, ry: number, x: number, y: number, r = 1): LogoLight => ({
  cx: 0,
  cy: 0,
  r,
  gradientUnits: "userSpaceOnUse",
  gradientTransform: `matrix(${rx} 0 0 ${ry} ${x} ${y})`,
});

export const LOGO_AVATAR_LIGHTING = {
  body: { cx: "57%", cy: "30%", r: "76%" },
  flank: ellipse(45, 44, 0, 32),
  crown: { ...ellipse(34, 33, 57, 23.5), peak: 0.28, shoulder: 0.12 },
  leftHand: { cx: "60%", cy: "35%", r: "76%" },
  rightHand: { cx: "40%", cy: "35%", r: "76%" },
  leftContact: ellipse(7.5, 17, 24.5, 91),
  rightContact: ellipse(7.5, 17, 75.5, 91),
  rimUpper: ellipse(35.3494, 45.3948, 50.0193, 49.4219, 1.1),
  rimLeftTrim: ellipse(8.4, 10.5, 36, 19),
  rimLeft: ellipse(66.2501, 63.0879, -50, 30.676, 1.1),
  rimRight: ellipse(66.2472, 63.3467, 150, 30.5562, 1.1),
  handLight: { r: "62%", leftPeak: 0.15, rightPeak: 0.24 },
};

export type LogoAvatarPalette = Record<
  "base" | "light" | "mid" | "shadow" | "edge" | "deep" | "flank" | "contact" | "rim",
  string
>;

/** With `originalOrange` the color is that of the brand, whose shades were picked by hand. */
export function logoAvatarPaint(color: string, originalOrange = false): LogoAvatarPalette {
  const source = originalOrange ? "#ff7b08" : color;
  return {
    base: scaledColor(source, 1),
    light: scaledColor(source, 1.12),
    mid: scaledColor(source, 1),
    shadow: scaledColor(source, 0.8),
    edge: scaledColor(source, 0.96),
    deep: scaledColor(source, 0.55),
    flank: originalOrange ? "#c14d08" : scaledColor(source, 0.58),
    contact: originalOrange ? "#961b00" : scaledColor(source, 0.42),
    rim: originalOrange ? "#fff1dc" : whitenedColor(source, 0.9),
  };
}

import { native } from "../theme/appearance.ts";
import { hexChannels } from "../theme/colors.ts";

/**
 * The feedback of a press, drawn over the content; browsers have their own. A component gives the
 * colour (`withAlpha(tokens.foreground, 0.12)`), else it keeps that of the appearance it was first
 * drawn in.
 */
export const androidRipple = (color: string = withAlpha(native.label, 0.12)) => ({
  color,
  foreground: true,
});

const channel = String.raw`\s*(\d+(?:\.\d+)?)\s*`;
const commaRgb = new RegExp(
  String.raw`^rgba?\(${channel},${channel},${channel}(?:,\s*[\d.]+%?\s*)?\)$`,
  "i",
);

/** Takes fewer forms than `translucentColor`, and keeps the channels as they were written. */
export function withAlpha(color: string, alpha: number): string;
export function withAlpha<Color>(color: Color, alpha: number): Color | string;
export function withAlpha(color: unknown, alpha: number): unknown {
  if (typeof color !== "string") return color;
  const hex = /^#([\da-f]{3}|[\da-f]{6}|[\da-f]{8})$/i.exec(color)?.[1];
  if (hex) return `rgba(${hexChannels(hex).join(", ")}, ${alpha})`;
  const rgb = commaRgb.exec(color);
  return rgb ? `rgba(${rgb.slice(1, 4).join(", ")}, ${alpha})` : color;
}

/** For a checkbox or a radio button: in a browser, `Pressable` lets Space press only buttons. */
export const pressedBySpace = (onPress: () => void): object => ({
  onKeyDown(event: { key?: string; preventDefault: () => void }) {
    if (event.key !== " ") return;
    event.preventDefault();
    onPress();
  },
});

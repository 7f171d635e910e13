import type { Appearance } from "./tokens.ts";

/** The colour of a switch that is on. */
export const systemGreen = (appearance: Appearance) =>
  appearance === "dark" ? "#30D158" : "#34C759";

/** The colour with this alpha in place of its own. */
export function translucentColor(color: string, alpha: number): string {
  const channels = channelsOf(color);
  return channels ? `rgba(${channels.join(", ")}, ${alpha})` : color;
}

/** For fades to nothing, which would turn grey on the way to plain "transparent". */
export function transparentColor(color: string): string {
  const channels = channelsOf(color);
  return channels ? `rgba(${channels.join(", ")}, 0)` : "transparent";
}

function channelsOf(color: string): number[] | undefined {
  const text = color.trim();
  const hex = /^#([\da-f]{3,4}|[\da-f]{6}|[\da-f]{8})$/i.exec(text)?.[1];
  if (hex) return hexChannels(hex);
  const rgb = spacedRgb.exec(text) ?? commaRgb.exec(text);
  return rgb?.slice(1, 4).map(channelValue);
}

export function hexChannels(hex: string): number[] {
  const pairs = hex.length < 6 ? hex.replaceAll(/./g, "$&$&") : hex;
  return [0, 2, 4].map((start) => Number.parseInt(pairs.slice(start, start + 2), 16));
}

const channel = String.raw`([\d.]+%?)`;
const spacedRgb = new RegExp(
  String.raw`^rgba?\(\s*${channel}\s+${channel}\s+${channel}(?:\s*/\s*[\d.]+%?)?\s*\)$`,
  "i",
);
const commaRgb = new RegExp(
  String.raw`^rgba?\(\s*${channel}\s*,\s*${channel}\s*,\s*${channel}(?:\s*,\s*[\d.]+%?)?\s*\)$`,
  "i",
);

function channelValue(text: string): number {
  const number = Number.parseFloat(text);
  return Math.round(text.endsWith("%") ? (number / 100) * 255 : number);
}

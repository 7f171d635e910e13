/** Red, green and blue of "#" and three or six digits. */
export function channelsOf(color: string): [red: number, green: number, blue: number] {
  const digits = color.replace("#", "");
  const pairs = digits.length === 3 ? digits.replaceAll(/./g, "$&$&") : digits;
  const channelAt = (start: number) => {
    const channel = Number.parseInt(pairs.slice(start, start + 2), 16);
    return Number.isNaN(channel) ? 0 : channel;
  };
  return [channelAt(0), channelAt(2), channelAt(4)];
}

/** "#" and exactly three or six digits. */
export const isHexColor = (text: string): boolean => /^#(?:[\da-f]{3}|[\da-f]{6})$/i.test(text);

/** "#" and six lower-case digits, of channels that are rounded and kept from 0 to 255. */
export function hexOf(channels: readonly number[]): string {
  const bytes = channels.map((channel) => Math.min(Math.max(Math.round(channel), 0), 255));
  return `#${bytes.map((byte) => byte.toString(16).padStart(2, "0")).join("")}`;
}

export const scaledColor = (color: string, factor: number): string =>
  hexOf(channelsOf(color).map((channel) => channel * factor));

/** So much of the way from the color to white. */
export const whitenedColor = (color: string, share: number): string =>
  hexOf(channelsOf(color).map((channel) => channel + (255 - channel) * share));

function linear(channel: number): number {
  const share = channel / 255;
  return share <= 0.03928 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4;
}

/** As WCAG 2.0 defines it, with its own threshold, which isn't that of sRGB. */
export function relativeLuminance(color: string): number {
  const [red, green, blue] = channelsOf(color);
  return 0.2126 * linear(red) + 0.7152 * linear(green) + 0.0722 * linear(blue);
}

/** From 1 for equal colors to 21 for black and white. */
export function contrastRatio(one: string, other: string): number {
  const first = relativeLuminance(one);
  const second = relativeLuminance(other);
  return (Math.max(first, second) + 0.05) / (Math.min(first, second) + 0.05);
}

export const darkenHex = (color: string, percent: number): string =>
  hexOf(channelsOf(color).map((channel) => Math.floor(channel * (1 - percent / 100))));

export const lightenHex = (color: string, percent: number): string =>
  hexOf(
    channelsOf(color).map((channel) => 255 - Math.floor((255 - channel) * (1 - percent / 100))),
  );

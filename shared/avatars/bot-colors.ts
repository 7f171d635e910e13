import { parseBotAvatarValue } from "#contract/avatar-value.ts";
import { channelsOf, contrastRatio, darkenHex, isHexColor, lightenHex } from "./contrast.ts";
import { shippedHash, shippedRandom } from "./hash.ts";

export interface PersonaColor {
  /** "custom" for a color that isn't one of the built-in ones. */
  id: string;
  name: string;
  /** For text in the bot's color. */
  light: string;
  dark: string;
  /** For eyes on a body of this color. */
  eyeColor: string;
  /** What stored avatar values carry. */
  hex: string;
}

const darkEyes = "#141414";
const whiteEyes = "#FFFFFF";

const builtIn = (
  id: string,
  name: string,
  hex: string,
  light: string,
  dark: string,
  eyeColor = whiteEyes,
): PersonaColor => ({ id, name, light, dark, eyeColor, hex });

/** Bots without a color get one by its position: never change the order. */
export const BOT_COLOR_LIST: readonly PersonaColor[] = [
  builtIn("white", "Staff White", "#FFFFFF", "#FFFFFF", "#CBD5E1", darkEyes),
  builtIn("violet", "Executive Violet", "#8B5CF6", "#A97EFE", "#7C3AED"),
  builtIn("green", "Emerald", "#10B981", "#00C972", "#059669"),
  builtIn("orange", "Forge Orange", "#F97316", "#FF781C", "#EA580C"),
  builtIn("cyan", "Cyber Cyan", "#06B6D4", "#1CC3B0", "#0284C7"),
  builtIn("blue", "Cobalt Blue", "#3B82F6", "#2A92FE", "#1D4ED8"),
  builtIn("yellow", "Amber Gold", "#EAB308", "#FFAF38", "#D97706", darkEyes),
  builtIn("brown", "Caramel Bronze", "#8D6E63", "#A27952", "#78350F"),
  builtIn("red", "Crimson Red", "#EF4444", "#FF3E51", "#BE123C"),
  builtIn("magenta", "Neon Pink", "#EC4899", "#FF5EB1", "#BE185D"),
  builtIn("gray", "Slate Silver", "#64748B", "#94A3B8", "#475569"),
];

export const BOT_AVATAR_COLORS: readonly string[] = BOT_COLOR_LIST.map(({ hex }) => hex);
export const DEFAULT_BOT_AVATAR_COLOR = "#8B5CF6";

/** The color of a bot. One whose avatar value names none gets one that follows from the seed. */
export function resolvePersonaColorDef(seed: string, color?: string | null): PersonaColor {
  return (color ? namedColor(color) : undefined) ?? colorOfSeed(seed);
}

function namedColor(color: string): PersonaColor | undefined {
  const text = color.toLowerCase();
  return (
    BOT_COLOR_LIST.find(({ id, name }) => id === text || name.toLowerCase() === text) ??
    BOT_COLOR_LIST.find(({ hex }) => hex.toLowerCase() === text) ??
    (isHexColor(color) ? customColor(color) : undefined)
  );
}

function customColor(color: string): PersonaColor {
  const [red, green, blue] = channelsOf(color);
  const brightness = (299 * red + 587 * green + 114 * blue) / 1000;
  const eyeColor = brightness > 180 ? darkEyes : whiteEyes;
  const dark = darkenHex(color, 20);
  return { id: "custom", name: "Custom", light: color, dark, eyeColor, hex: color };
}

function colorOfSeed(seed: string): PersonaColor {
  const share = shippedRandom(shippedHash(seed))();
  return BOT_COLOR_LIST[Math.floor(share * BOT_COLOR_LIST.length)]!;
}

/** A bot's name on that background: the color of its avatar, lighter or darker until it can be read. */
export function botNameColor(seed: string, avatarValue?: string, background?: string) {
  const avatar = parseBotAvatarValue(avatarValue ?? "");
  const { light, dark } = resolvePersonaColorDef(
    seed,
    avatar.kind === "shape" ? avatar.color : avatarValue,
  );
  if (background === undefined) return light;
  const isOnDark = contrastRatio(background, "#FFFFFF") > contrastRatio(background, "#000000");
  let color = isOnDark ? light : dark;
  while (contrastRatio(color, background) < 4.5)
    color = (isOnDark ? lightenHex : darkenHex)(color, 5);
  return color;
}

export interface UserBubbleColors {
  background: string;
  foreground: string;
}

/** The person's own bubbles in a bot's thread. Nothing where they keep their usual colors. */
export function chatUserBubbleColors(
  avatarValue: string,
  seed: string,
): UserBubbleColors | undefined {
  const avatar = parseBotAvatarValue(avatarValue);
  if (avatar.kind === "image") return undefined;
  const persona = resolvePersonaColorDef(seed, avatar.kind === "other" ? null : avatar.color);
  if (persona.id === "white") return undefined;
  const foreground = "#FFFFFF";
  let background = darkenHex(persona.hex, 0);
  while (contrastRatio(background, foreground) < 4.5) background = darkenHex(background, 5);
  return { background: background.toUpperCase(), foreground };
}

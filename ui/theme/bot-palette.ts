/*
 * Colour constants for drawing bots and the surfaces around them, with no logic of their own.
 */
import { BOT_COLORS } from "#contract/bot-colors.ts";

/** Screens pick these by position. */
export const botColors = BOT_COLORS;

export const botEyeColor = "#101014";

/**
 * `as const` keeps each hex and name as a literal type and the list read-only.
 */
export const organicBotColors = [
  { hex: "#1C1C1E", name: "曜石黑" },
  { hex: "#795548", name: "可可棕" },
  { hex: "#FF3B30", name: "珊瑚红" },
  { hex: "#FF7A00", name: "活力橙" },
  { hex: "#FFCC00", name: "柠檬黄" },
  { hex: "#00C862", name: "翡翠绿" },
  { hex: "#007AFF", name: "电光蓝" },
  { hex: "#5856D6", name: "极光紫" },
  { hex: "#FF2D79", name: "芭比粉" },
] as const;

/**
 * Both appearances carry the same keys, so a new one belongs in both. Eight digits end in the
 * alpha: 14 is 20 of 255, about 8%.
 */
export const organicSurfaces = {
  light: {
    sidebar: "#F6F6F8",
    canvas: "#FFFFFF",
    input: "#F1F1F4",
    tile: "#F6F6F9",
    ink: "#1C1C1E",
    muted: "#8E8E93",
    border: "#00000014",
    shadow: "#14141A1C",
    button: "#48484A",
    buttonForeground: "#FFFFFF",
    stem: "#231F20",
  },
  dark: {
    sidebar: "#1E1E1E",
    canvas: "#141414",
    input: "#29292C",
    tile: "#242426",
    ink: "#F5F5F7",
    muted: "#A1A1A6",
    border: "#FFFFFF1F",
    shadow: "#00000066",
    button: "#E5E5EA",
    buttonForeground: "#1C1C1E",
    stem: "#A1A1A6",
  },
};

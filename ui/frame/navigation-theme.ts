import { DarkTheme, type Theme } from "expo-router";
import type { Appearance } from "../theme/tokens.ts";
import { tokensForAppearance } from "../theme/tokens.ts";

/** What the navigation draws itself: headers, and the page behind the screens. */
export function navigationTheme(appearance: Appearance): Theme {
  const { background, foreground, border, primary } = tokensForAppearance(appearance);
  return {
    ...DarkTheme,
    dark: appearance === "dark",
    colors: {
      background,
      card: background,
      text: foreground,
      border,
      primary,
      notification: foreground,
    },
  };
}

/*
 * Builds the web client's colours by laying overrides over the phone's tokens, and writes them out
 * as CSS variables. Each appearance has its own merged token object; the style sheet turns both
 * into blocks of declarations, while other code can take one of them by appearance. Key names
 * become variable names, so renaming a token also renames what the style sheets refer to.
 */
import { type AppearancePreference, darkTokens, lightTokens } from "../theme/tokens.ts";

/** Where the service's web client differs from the phone. */
export const webDarkOverrides = {
  background: "#161616",
  dialog: "#1F1F1F",
  foreground: "#F5F5F5",
  card: "#1F1F1F",
  cardForeground: "#F5F5F5",
  popover: "#1F1F1F",
  popoverForeground: "#F5F5F5",
  primary: "#F5F5F5",
  primaryForeground: "#121212",
  secondary: "#F5F5F50A",
  secondaryForeground: "#F5F5F5",
  chatUser: "#3E3E3E",
  chatUserForeground: "#F5F5F5",
  muted: "#1F1F1F",
  mutedForeground: "#F5F5F5A8",
  faintForeground: "#F5F5F58A",
  accent: "#F5F5F50F",
  accentForeground: "#F5F5F5",
  destructive: "#FF6463",
  destructiveFill: "#CF2B35",
  border: "#F5F5F51A",
  input: "#F5F5F538",
  ring: "#1884FC",
  sidebar: "#0E0E0E",
  sidebarForeground: "#F5F5F5",
  sidebarBorder: "#F5F5F51A",
  sidebarAccent: "#F5F5F514",
  sidebarAccentForeground: "#F5F5F5",
  link: "#4D9BFF",
  success: "#00BA69",
  warning: "#E28600",
  statusWorking: "#4D9BFF",
  unread: "#4D9BFF",
  workingDot: "#0E9F5A",
  overlay: "#000000B2",
  scrollbar: "#F5F5F538",
  scrollbarHover: "#F5F5F580",
  primaryHover: "#DBDBDB",
  primaryDisabled: "#F5F5F521",
};

/**
 * `dialog`, `popover` and `chatUserForeground` are overridden for dark only; here they keep the
 * value from `lightTokens`.
 */
export const webLightOverrides = {
  background: "#FFFFFF",
  foreground: "#1C1C1C",
  card: "#F2F2F2",
  cardForeground: "#1C1C1C",
  popoverForeground: "#1C1C1C",
  primary: "#1C1C1C",
  primaryForeground: "#FCFCFC",
  secondary: "#1C1C1C0F",
  secondaryForeground: "#1C1C1C",
  chatUser: "#1C1C1C",
  muted: "#F2F2F2",
  mutedForeground: "#1C1C1CAD",
  faintForeground: "#1C1C1C8F",
  accent: "#1C1C1C0F",
  accentForeground: "#1C1C1C",
  destructive: "#CD2834",
  destructiveFill: "#E72E3B",
  border: "#1C1C1C1F",
  input: "#1C1C1C3D",
  ring: "#1E86FC",
  sidebar: "#F5F5F5",
  sidebarForeground: "#1C1C1C",
  sidebarBorder: "#1C1C1C1F",
  sidebarAccent: "#1C1C1C14",
  sidebarAccentForeground: "#1C1C1C",
  link: "#0B6DD3",
  success: "#00854A",
  warning: "#AA6300",
  statusWorking: "#0B6DD3",
  unread: "#0B6DD3",
  workingDot: "#10AB61",
  overlay: "#00000080",
  scrollbar: "#1C1C1C3D",
  scrollbarHover: "#1C1C1C85",
  primaryHover: "#363636",
  primaryDisabled: "#1C1C1C26",
};

/**
 * The overrides come last in order to win. A key keeps the place it has in the phone's tokens and
 * new ones follow at the end, which sets the order of the CSS lines.
 */
export const webDarkTokens = { ...darkTokens, ...webDarkOverrides };
/**
 * Typed after the dark tokens, so a key that exists only there fails the type check.
 */
export const webLightTokens: typeof webDarkTokens = { ...lightTokens, ...webLightOverrides };

/**
 * "system" gets the dark tokens too, since the device isn't asked here.
 */
export const webTokensForAppearance = (appearance: AppearancePreference) =>
  appearance === "light" ? webLightTokens : webDarkTokens;

export const RADIUS = "0.75rem";

/**
 * `chatUserForeground` becomes `--chat-user-foreground`.
 */
export const cssVariableName = (key: string) =>
  `--${key.replaceAll(/[A-Z]/g, (letter) => `-${letter.toLowerCase()}`)}`;

/** The web client's style sheet. */
export function renderTokensCss(): string {
  // `:root` makes dark the default where no theme is set. It weighs as much as the attribute
  // selector, so the light block has to come after it to win.
  return [
    "/* Written by the generator of the token package. Change the tokens, not this file. */",
    "",
    ":root,",
    '[data-theme="dark"] {',
    ...declarations("dark", webDarkTokens),
    "}",
    "",
    '[data-theme="light"] {',
    ...declarations("light", webLightTokens),
    "}",
    "",
  ].join("\n");
}

/**
 * `color-scheme` makes the browser's own controls and scrollbars match the block.
 */
const declarations = (colorScheme: string, tokens: object) => [
  `  color-scheme: ${colorScheme};`,
  ...Object.entries(tokens).map(
    ([key, value]) => `  ${cssVariableName(key)}: ${String(value).toLowerCase()};`,
  ),
  `  --radius: ${RADIUS};`,
];

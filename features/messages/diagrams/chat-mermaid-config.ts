import { BOT_COLORS } from "#contract/bot-colors.ts";
import type { Appearance, DesignTokens } from "#ui/theme/tokens.ts";

export const CHAT_DIAGRAM_FONT =
  'ui-sans-serif, system-ui, -apple-system, "Segoe UI", Roboto, "Helvetica Neue", Arial, sans-serif';

/** A diagram can carry settings of its own, but not these. */
const secure = [
  "secure",
  "securityLevel",
  "startOnLoad",
  "maxTextSize",
  "suppressErrorRendering",
  "maxEdges",
  "htmlLabels",
];

const colored = (color: string, variables: string) =>
  Object.fromEntries(variables.split(/\s+/).map((name) => [name, color]));

/** Left to the renderer, the slices of a pie would be shades of one grey. */
const sliceColors = Object.fromEntries(
  BOT_COLORS.map((color, index) => [`pie${index + 1}`, color]),
);

/** The settings of the renderer. `surface` is the colour that the diagram stands on. */
export function chatMermaidConfig(
  palette: DesignTokens,
  colorScheme: Appearance,
  { fontFamily = CHAT_DIAGRAM_FONT, surface = palette.card } = {},
) {
  const darkMode = colorScheme === "dark";
  return {
    startOnLoad: false,
    securityLevel: "strict",
    secure,
    suppressErrorRendering: true,
    htmlLabels: false,
    flowchart: { htmlLabels: false },
    theme: "base",
    look: "classic",
    darkMode,
    fontFamily,
    themeVariables: {
      darkMode,
      fontFamily,
      fontSize: "14px",
      ...colored(
        palette.foreground,
        `textColor primaryTextColor secondaryTextColor tertiaryTextColor nodeTextColor titleColor
        noteTextColor actorTextColor signalColor signalTextColor labelTextColor loopTextColor`,
      ),
      ...colored(
        palette.mutedForeground,
        `lineColor primaryBorderColor secondaryBorderColor tertiaryBorderColor nodeBorder
        clusterBorder noteBorderColor actorBorder actorLineColor labelBoxBorderColor
        activationBorderColor`,
      ),
      ...colored(palette.accent, "primaryColor mainBkg actorBkg labelBoxBkgColor"),
      ...colored(palette.secondary, "secondaryColor tertiaryColor noteBkgColor activationBkgColor"),
      ...colored(surface, "background edgeLabelBackground sequenceNumberColor"),
      ...colored(surface, "pieStrokeColor pieOuterStrokeColor"),
      ...sliceColors,
      clusterBkg: palette.muted,
      errorBkgColor: palette.destructiveFill,
      errorTextColor: palette.destructiveForeground,
    },
  };
}

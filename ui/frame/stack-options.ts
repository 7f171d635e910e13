import type { ScaledSize } from "react-native";
import { headerInLine } from "#platform/look/header-edge.ts";
import { headerFont } from "#platform/look/page-look.ts";
import { floatingHeaderOptions } from "../theme/header-options.ts";
import { type DesignTokens, MAX_FONT_SCALE, typeScale } from "../theme/tokens.ts";
import { wayBackOptions } from "./header-buttons.tsx";
import { READABLE_COLUMN_WIDTH } from "./side-insets.ts";

const { fontSize, fontWeight } = typeScale.headline;

/** What the screens of all stacks have in common. */
export const stackOptions = (
  { background, foreground }: DesignTokens,
  { width, fontScale }: ScaledSize,
) => ({
  headerStyle: { backgroundColor: background },
  ...floatingHeaderOptions(),
  ...headerInLine(READABLE_COLUMN_WIDTH, width),
  headerTintColor: foreground,
  headerTitleStyle: {
    ...headerFont,
    // Android's own header takes whole numbers, and would follow the system's text size without end.
    fontSize: Math.round(fontSize * Math.min(1, MAX_FONT_SCALE / fontScale)),
    fontWeight,
  },
  headerShadowVisible: false,
  headerBackButtonDisplayMode: "minimal" as const,
  ...wayBackOptions,
  contentStyle: { backgroundColor: background },
});

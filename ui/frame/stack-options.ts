import { headerFont } from "#platform/look/page-look.ts";
import { floatingHeaderOptions } from "../theme/header-options.ts";
import { type DesignTokens, MAX_FONT_SCALE, typeScale } from "../theme/tokens.ts";
import { wayBackOptions } from "./header-buttons.tsx";

const { fontSize, fontWeight } = typeScale.headline;

/**
 * What the screens of all stacks have in common. `fontScale` is the system's text size, which
 * Android's own header would follow without end.
 */
export const stackOptions = ({ background, foreground }: DesignTokens, fontScale: number) => ({
  headerStyle: { backgroundColor: background },
  ...floatingHeaderOptions(),
  headerTintColor: foreground,
  headerTitleStyle: {
    ...headerFont,
    // It takes whole numbers.
    fontSize: Math.round(fontSize * Math.min(1, MAX_FONT_SCALE / fontScale)),
    fontWeight,
  },
  headerShadowVisible: false,
  headerBackButtonDisplayMode: "minimal" as const,
  ...wayBackOptions,
  contentStyle: { backgroundColor: background },
});

import { headerFont } from "#platform/look/page-look.ts";
import { floatingHeaderOptions } from "../theme/header-options.ts";
import { type DesignTokens, typeScale } from "../theme/tokens.ts";
import { wayBackOptions } from "./header-buttons.tsx";

const { fontSize, fontWeight } = typeScale.headline;

/** What the screens of all stacks have in common. */
export const stackOptions = ({ background, foreground }: DesignTokens) => ({
  headerStyle: { backgroundColor: background },
  ...floatingHeaderOptions(),
  headerTintColor: foreground,
  headerTitleStyle: { ...headerFont, fontSize, fontWeight },
  headerShadowVisible: false,
  headerBackButtonDisplayMode: "minimal" as const,
  ...wayBackOptions,
  contentStyle: { backgroundColor: background },
});

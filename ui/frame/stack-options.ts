import type { DesignTokens } from "../theme/tokens.ts";
import { floatingHeaderOptions } from "../theme/header-options.ts";

/** What the screens of all stacks have in common. */
export const stackOptions = ({ background, foreground }: DesignTokens) => ({
  headerStyle: { backgroundColor: background },
  ...floatingHeaderOptions(),
  headerTintColor: foreground,
  headerShadowVisible: false,
  headerBackButtonDisplayMode: "minimal" as const,
  contentStyle: { backgroundColor: background },
});

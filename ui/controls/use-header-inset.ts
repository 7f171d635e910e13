import { HeaderHeightContext } from "expo-router/react-navigation";
import { use } from "react";
import { iosAtLeast } from "./header-metrics.ts";

/** The height of the navigation's header above this screen; 0 without one. */
export const useHeaderHeightIfAny = (): number => use(HeaderHeightContext) ?? 0;

/** How much of the screen's top lies under a header that floats over it. */
export function useFloatingHeaderInset(): number {
  const height = useHeaderHeightIfAny();
  return iosAtLeast(26) ? height : 0;
}

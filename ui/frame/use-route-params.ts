import { useRootNavigationState, useRoute } from "expo-router";

/** A link may give any parameters, and the same one twice. */
export type RouteParams = Partial<Record<string, string | string[]>>;

interface OpenRoute {
  params?: RouteParams;
  state?: { routes: OpenRoute[]; index?: number };
}

const none: RouteParams = {};

/**
 * What the screen was opened with. The router's own hooks decode again what was decoded when the
 * address was read, and so make another id of one with a percent sign.
 */
// oxlint-disable-next-line typescript/no-unnecessary-type-parameters -- each screen names its own
export function useRouteParams<Params extends object = RouteParams>(): Params {
  // oxlint-disable-next-line typescript/no-unsafe-type-assertion -- an address holds nothing but text
  return (useRoute().params ?? none) as Params;
}

/** The same of the screen that is open, for what stands beside it. */
// oxlint-disable-next-line typescript/no-unnecessary-type-parameters -- each caller names its own
export function useOpenRouteParams<Params extends object = RouteParams>(): Params {
  const root = useRootNavigationState();
  let route: OpenRoute | undefined = root.routes[root.index];
  while (route?.state) route = route.state.routes[route.state.index ?? 0];
  // oxlint-disable-next-line typescript/no-unsafe-type-assertion -- an address holds nothing but text
  return (route?.params ?? none) as Params;
}

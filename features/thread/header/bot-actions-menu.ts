import { useEffect, useSyncExternalStore } from "react";
import { createStore } from "#shared/state/store.ts";

/** The key of the route whose menu is open. */
const openRoute = createStore<string | undefined>(undefined);

/** The header is there before its screen. A press in that time opens the menu once the screen is. */
export const openBotActions = (routeKey: string | undefined): void => openRoute.set(routeKey);

function closeBotActions(routeKey: string) {
  if (openRoute.read() === routeKey) openRoute.set(undefined);
}

export function useBotActionsMenu(routeKey: string) {
  const read = () => openRoute.read() === routeKey;
  const isOpen = useSyncExternalStore(openRoute.subscribe, read, read);
  useEffect(() => () => closeBotActions(routeKey), [routeKey]);
  return { isOpen, close: () => closeBotActions(routeKey) };
}

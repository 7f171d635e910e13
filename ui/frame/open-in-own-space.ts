import { type Href, router } from "expo-router";
import { spaceOfChat } from "./open-chat.ts";

/**
 * Opens a screen that `laterInOwnSpace` frames. Its address names the space from the start: written in
 * when the screen is there, it could land on the entry of the browser's history to which the person
 * is just going back, and they would stay.
 */
export function openInOwnSpace(route: Href): void {
  const { pathname, params = {} } = typeof route === "string" ? { pathname: route } : route;
  const { groupId, botId } = params as { groupId?: string; botId?: string };
  const spaceId = spaceOfChat(groupId ?? botId);
  // oxlint-disable-next-line typescript/no-unsafe-type-assertion -- one more parameter, the same route
  router.navigate({ pathname, params: { ...params, ...(spaceId && { spaceId }) } } as Href);
}

import { router } from "expo-router";
import { selectedSpaceId } from "#client/session/space.ts";
import { getSearchInbox } from "#client/stores/search-inbox.ts";
import { closeSettingsSheet } from "./settings-sheet.ts";
import { forgetWantedScreen } from "./sign-in-routes.ts";

export type ChatToOpen = ({ botId: string } | { groupId: string }) & {
  /** When left out: where the inbox lists the chat, else the selected space. */
  spaceId?: string | undefined;
  /** The title, until the chat's own name has loaded. */
  name?: string | undefined;
  /** The message at which the chat opens. */
  messageId?: string | undefined;
  threadId?: string | undefined;
  /** For the chat of an archived bot. */
  readOnly?: boolean;
};

/**
 * The one way to a chat. Its screen selects the chat's space whenever it gets the focus, and a chat
 * that is in the stack already comes to the top with its draft. The settings sheet closes.
 * With `replace` the open screen gives way to the chat.
 */
export function openChat(chat: ChatToOpen, { replace = false } = {}): void {
  const { readOnly, ...given } = chat;
  const spaceId = chat.spaceId ?? spaceOfChat("groupId" in chat ? chat.groupId : chat.botId);
  const params = { ...given, ...(spaceId && { spaceId }), ...(readOnly && { readOnly: "1" }) };
  const pathname = "groupId" in chat ? "/group-thread" : "/thread";
  forgetWantedScreen(); // the survey, which is left now, would lead there
  closeSettingsSheet();
  // The stack knows a chat by `threadRouteId`. `router.replace` would not look for it there, and
  // `router.push` would leave the browser's history without an entry for a chat that only moves.
  if (replace) router.dismissTo({ pathname, params });
  else router.navigate({ pathname, params });
}

/** For a chat whose link names no space. */
export function spaceOfChat(id: string | undefined): string | null {
  const listed = getSearchInbox().find(({ bots, groups }) =>
    [...bots, ...groups].some((chat) => chat.id === id),
  );
  return listed?.id ?? selectedSpaceId();
}

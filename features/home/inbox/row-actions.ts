import type { ChatKind, InboxRowAction } from "../types.ts";

export const INBOX_ROW_ACTIONS: Record<InboxRowAction, { label: string }> = {
  read: { label: "Mark as Read" },
  unread: { label: "Mark as Unread" },
  archive: { label: "Archive" },
  pin: { label: "Pin" },
  unpin: { label: "Unpin" },
};

interface ActionChat {
  unread: boolean;
  pinned: boolean;
}

/** What a swipe from either side offers. */
export const inboxRowActions = ({
  unread,
  pinned,
}: ActionChat): { leading: InboxRowAction; trailing: InboxRowAction[] } => ({
  leading: unread ? "read" : "unread",
  trailing: ["archive", pinned ? "unpin" : "pin"],
});

export function inboxRowActionList(chat: ActionChat): InboxRowAction[] {
  const { leading, trailing } = inboxRowActions(chat);
  return [leading, ...trailing];
}

/** How procedures name a chat. */
export const chatTarget = (
  kind: ChatKind,
  id: string,
): { botId: string; groupId?: undefined } | { groupId: string; botId?: undefined } =>
  kind === "bot" ? { botId: id } : { groupId: id };

/** A bot and a group may have the same id. */
export const unreadOverrideKey = (kind: ChatKind, id: string): string => `${kind}:${id}`;

/** Without the chats that are being archived. */
export const withoutArchiving = <Chat extends { id: string }>(
  kind: ChatKind,
  chats: Chat[],
  archiving: ReadonlySet<string>,
): Chat[] =>
  archiving.size === 0
    ? chats
    : chats.filter(({ id }) => !archiving.has(unreadOverrideKey(kind, id)));

/** As the user marked them, while the server doesn't know it yet. */
export function applyUnreadOverrides<Chat extends { id: string; unread: boolean }>(
  kind: ChatKind,
  chats: Chat[],
  overrides: ReadonlyMap<string, boolean>,
): Chat[] {
  if (overrides.size === 0) return chats;
  return chats.map((chat) => {
    const unread = overrides.get(unreadOverrideKey(kind, chat.id)) ?? chat.unread;
    return unread === chat.unread ? chat : { ...chat, unread };
  });
}

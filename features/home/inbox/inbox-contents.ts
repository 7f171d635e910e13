import type { Translate } from "#i18n/t.ts";
import type { ChatKind, InboxItem, InboxSpace } from "../types.ts";
import { pinnedInboxChats, spaceInboxItems } from "./inbox-items.ts";
import type { InboxContents, PendingChanges } from "./inbox-store.ts";
import { applyUnreadOverrides, withoutArchiving } from "./row-actions.ts";

/** The user's spaces. Of the current one the screen knows more than their list does. */
export function shownSpaces(contents: InboxContents, t: Translate): InboxSpace[] {
  const { me, spaces, bots, groups, botSections } = contents;
  if (!me) return spaces;
  const own = { bots, groups, botSections };
  if (spaces.length === 0) {
    return [{ id: me.spaceId, name: t("Personal"), isDefault: true, ...own }];
  }
  return spaces.map((space) => (space.id === me.spaceId ? { ...space, ...own } : space));
}

/** In every space, since the pinned tiles of all spaces take these changes. */
export function withPendingChanges(
  spaces: InboxSpace[],
  { unreadOverrides, archiving }: PendingChanges,
): InboxSpace[] {
  if (unreadOverrides.size + archiving.size === 0) return spaces;
  const changed = <Chat extends { id: string; unread: boolean }>(kind: ChatKind, chats: Chat[]) =>
    applyUnreadOverrides(kind, withoutArchiving(kind, chats, archiving), unreadOverrides);
  return spaces.map((space) => ({
    ...space,
    bots: changed("bot", space.bots),
    groups: changed("group", space.groups),
  }));
}

/** Pinned chats stand above all spaces, and only there. */
export function inboxListItems(
  spaces: readonly InboxSpace[],
  collapsed: ReadonlySet<string>,
  currentSpaceId: string | undefined,
  t: Translate,
): InboxItem[] {
  const isCurrent = ({ id }: InboxSpace) => id === currentSpaceId;
  const currentFirst = [
    ...spaces.filter(isCurrent),
    ...spaces.filter((space) => !isCurrent(space)),
  ];
  const chats = currentFirst.flatMap(pinnedInboxChats);
  const items = spaceInboxItems(spaces.map(withoutPinned), collapsed, currentSpaceId, t);
  return chats.length > 0 ? [{ type: "pinned", chats }, ...items] : items;
}

const withoutPinned = (space: InboxSpace): InboxSpace => ({
  ...space,
  // The title of its deletion counts all of them.
  botCount: space.botCount ?? space.bots.length,
  bots: space.bots.filter(({ pinned }) => !pinned),
  groups: space.groups.filter(({ pinned }) => !pinned),
});

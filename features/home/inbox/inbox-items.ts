/*
 * Flattens spaces into the entries of one list and answers questions about those entries. Each
 * space yields its heading, where needed, and then its sections, whose chats are left out while
 * collapsed. Pinned chats are gathered separately into one ordered row that the caller puts on
 * top. Keys, signals and lookups work on the finished entries; the lookups and signals go through
 * `chatsOf`, so that a tile row with many chats and a row with one are treated alike.
 */
import type { SpaceBot, SpaceGroup } from "#contract/bots/spaces.ts";
import { t as translate, type Translate } from "#i18n/t.ts";
import { groupBotsForSidebar, rosterChatOrder } from "#shared/roster/roster.ts";
import { isRunWaitingOnUser } from "#shared/runs/run-status.ts";
import type { ChatAddress } from "#shared/thread/thread-target.ts";
import type { InboxChat, InboxItem, InboxSignal, InboxSpace } from "../types.ts";

const none: ReadonlySet<string> = new Set();
/**
 * Marks the keys of sections that the user made: "section:work" without these 8 characters is the
 * id "work".
 */
const SECTION = "section:";

/** All spaces, one below the other, with their sections and chats. */
export const spaceInboxItems = (
  spaces: readonly InboxSpace[],
  collapsed: ReadonlySet<string> = none,
  selectedSpaceId?: string,
  t: Translate = translate,
): InboxItem[] =>
  spaces.flatMap((space) => [
    ...(needsHeading(space, spaces) ? [spaceHeading(space)] : []),
    ...sectionItems(space, collapsed, space.id === selectedSpaceId, t),
  ]);

/** Whoever has a single space, with chats in it, needn't know that there are spaces. */
const needsHeading = (space: InboxSpace, spaces: readonly InboxSpace[]) =>
  spaces.length > 1 || !space.isDefault || space.bots.length + space.groups.length === 0;

/**
 * A heading with `space` set stands for a space, one without it for a section. `inboxHasNoChats`
 * relies on this.
 */
const spaceHeading = (space: InboxSpace): InboxItem => ({
  type: "heading",
  key: space.id,
  title: space.name,
  space,
});

function sectionItems(
  { id, bots, groups, botSections }: InboxSpace,
  collapsedKeys: ReadonlySet<string>,
  isSelected: boolean,
  t: Translate,
): InboxItem[] {
  // Bots and groups are sorted into sections together, each carrying its finished list entry along
  // as `item`.
  const sections = groupBotsForSidebar(
    [...bots.map(botEntry), ...groups.map(groupEntry)],
    botSections,
    {
      includeEmptySections: true,
      labels: { pinned: t("Pinned"), unassigned: t("Unassigned") },
    },
  );
  return sections.flatMap((section): InboxItem[] => {
    const items = section.bots.map(({ item }) => item);
    // A section without a title has no heading, so it can't be collapsed.
    if (!section.title) return items;
    // The space's id comes first because sections of two spaces can have the same key, such as the
    // one for unassigned chats. Stored collapsed keys have this form, so changing it would open
    // them all again.
    const key = `${id}:${section.key}`;
    const collapsed = collapsedKeys.has(key);
    // Given for the user's own sections in the selected space alone; elsewhere, and for unassigned
    // chats, it is undefined.
    const sectionId =
      isSelected && section.key.startsWith(SECTION) ? section.key.slice(SECTION.length) : undefined;
    const { title } = section;
    // The count is that of all chats in the section, also while they are hidden.
    return [
      { type: "heading", key, title, collapsed, count: items.length, sectionId },
      ...(collapsed ? [] : items),
    ];
  });
}

/**
 * A chat without a position gets no such property at all, rather than one that is undefined.
 */
const placeOf = ({ id, pinned, position, sectionId }: SpaceBot | SpaceGroup) => ({
  id,
  pinned,
  sectionId,
  ...(position === undefined ? undefined : { position }),
});
/**
 * `satisfies` checks the entry as written, and `as` widens it so that bots and groups fit into one
 * array.
 */
const botEntry = (bot: SpaceBot) => ({
  ...placeOf(bot),
  item: { type: "bot", bot } satisfies InboxItem as InboxItem,
});
const groupEntry = (group: SpaceGroup) => ({
  ...placeOf(group),
  item: { type: "group", group } satisfies InboxItem as InboxItem,
});

/** In the order that the user gave them. */
export function pinnedInboxChats({
  bots,
  groups,
}: Pick<InboxSpace, "bots" | "groups">): InboxChat[] {
  // Separate maps, because a bot and a group may have the same id.
  const pinnedBots = new Map(bots.filter(isPinned).map((bot) => [bot.id, bot]));
  const pinnedGroups = new Map(groups.filter(isPinned).map((group) => [group.id, group]));
  const order = rosterChatOrder(
    [...pinnedBots.values()].map(placeOf),
    [...pinnedGroups.values()].map(placeOf),
  );
  // The order comes back as kinds and ids, which are looked up here. An id that isn't found is
  // skipped.
  return order.flatMap(({ kind, id }): InboxChat[] => {
    if (kind === "bot") return asList(pinnedBots.get(id)).map((bot) => ({ kind, bot }));
    return asList(pinnedGroups.get(id)).map((group) => ({ kind, group }));
  });
}

const asList = <Value>(value: Value | undefined): Value[] => (value === undefined ? [] : [value]);
const isPinned = ({ pinned }: { pinned: boolean }) => pinned;

/** Names an entry as long as its chat, section or space exists. */
export function inboxItemKey(item: InboxItem): string {
  // Groups are handled after the switch, where the type has narrowed to them. A new kind of entry
  // without a `group` would then fail to compile there.
  switch (item.type) {
    case "pinned":
      return "pinned";
    case "heading":
      return headingItemKey(item.key);
    case "bot":
      return item.bot.id;
    case "group":
      break;
  }
  return `group-${item.group.id}`;
}

/** For the id of a space, or the key of a section. */
export const headingItemKey = (key: string): string => `heading-${key}`;

/** Of the entry that shows this chat, or that will once the chat is listed. */
export function chatItemKey(items: readonly InboxItem[], chat: ChatAddress): string {
  const id = "groupId" in chat ? chat.groupId : chat.botId;
  // A pinned chat is found in the tile row, so its key is "pinned". A chat in a collapsed section
  // isn't found, as headings hold no chats.
  const item = items.find((each) => chatsOf(each).some((listed) => chatId(listed) === id));
  if (item) return inboxItemKey(item);
  // Must match what `inboxItemKey` gives for a row: a group "g1" that isn't listed yet becomes
  // "group-g1".
  return "groupId" in chat ? `group-${id}` : id;
}

const chatId = (chat: InboxChat) => (chat.kind === "bot" ? chat.bot.id : chat.group.id);

const quiet: InboxSignal = { unread: 0, attention: 0 };

/**
 * A tile row adds up its chats, and a heading gives zeros.
 */
export const inboxSignal = (item: InboxItem): InboxSignal =>
  chatsOf(item).map(chatSignal).reduce(sum, quiet);

/** The chat that an unread item is about. */
export function signallingChatId(item: InboxItem): string | undefined {
  // The first in the order shown wins. Headings and quiet entries lead to undefined.
  const chat = chatsOf(item).find((each) => {
    const { unread, attention } = chatSignal(each);
    return unread + attention > 0;
  });
  return chat && chatId(chat);
}

function chatsOf(item: InboxItem): InboxChat[] {
  switch (item.type) {
    case "heading":
      return [];
    case "pinned":
      return item.chats;
    case "bot":
      return [{ kind: "bot", bot: item.bot }];
    case "group":
      break;
  }
  return [{ kind: "group", group: item.group }];
}

/**
 * A bot can count in both numbers at once, when it is unread and its run waits for the user.
 * Groups have no run status here.
 */
const chatSignal = (chat: InboxChat): InboxSignal =>
  chat.kind === "bot"
    ? { unread: Number(chat.bot.unread), attention: Number(isRunWaitingOnUser(chat.bot.status)) }
    : { unread: Number(chat.group.unread), attention: 0 };

const sum = (one: InboxSignal, other: InboxSignal): InboxSignal => ({
  unread: one.unread + other.unread,
  attention: one.attention + other.attention,
});

/** Headings whose section is merely collapsed stand for chats. */
export const inboxHasNoChats = (items: readonly InboxItem[]): boolean =>
  items.every((item) => item.type === "heading" && (item.space !== undefined || item.count === 0));

/**
 * The length is checked because an empty list passes `inboxHasNoChats`.
 */
export const inboxNeedsCreateHint = (items: readonly InboxItem[]): boolean =>
  items.length > 0 && inboxHasNoChats(items);

import type { RosterChatRef } from "#contract/bots/groups.ts";

/** A bot or a group, as far as its place among the chats goes. */
export interface RosterItem {
  id: string;
  pinned?: boolean;
  position?: number;
  sectionId?: string | null;
}

const position = (item: RosterItem) => item.position ?? Number.MAX_SAFE_INTEGER;
const isPinned = (item: RosterItem) => item.pinned === true;

/** Those without a position come last, and equal ones stay in the order in which they came. */
export function sortByPosition<Item extends RosterItem>(items: readonly Item[]): Item[] {
  const sorted = [...items];
  sorted.sort((one, other) => position(one) - position(other));
  return sorted;
}

/** Pinned chats, then bots, then groups. */
export function rosterChatOrder(
  bots: readonly RosterItem[],
  groups: readonly RosterItem[],
): RosterChatRef[] {
  const chats = [
    ...bots.map((item) => ({ ...item, kind: "bot" as const })),
    ...groups.map((item) => ({ ...item, kind: "group" as const })),
  ];
  const others = chats.filter((chat) => !isPinned(chat));
  return [
    ...sortByPosition(chats.filter(isPinned)),
    ...sortByPosition(others.filter(({ kind }) => kind === "bot")),
    ...sortByPosition(others.filter(({ kind }) => kind === "group")),
  ].map(({ kind, id }) => ({ kind, id }));
}

export interface SidebarSection<Item> {
  key: string;
  /** Null where no heading is wanted. */
  title: string | null;
  bots: Item[];
}

export interface SidebarOptions {
  includeEmptySections?: boolean;
  labels?: { pinned?: string; unassigned?: string };
}

/** Pinned chats stand in their own order, all others in the order in which they come. */
export function groupBotsForSidebar<Item extends RosterItem>(
  items: readonly Item[],
  sections: readonly { id: string; name: string }[],
  { includeEmptySections = false, labels = {} }: SidebarOptions = {},
): SidebarSection<Item>[] {
  const ids = new Set(sections.map(({ id }) => id));
  const sectionOf = ({ sectionId }: Item) => (sectionId && ids.has(sectionId) ? sectionId : null);
  const pinned = sortByPosition(items.filter(isPinned));
  const others = items.filter((item) => !isPinned(item));
  const groups: SidebarSection<Item>[] = [];
  if (pinned.length > 0) {
    groups.push({ key: "pinned", title: labels.pinned ?? "Pinned", bots: pinned });
  }
  for (const { id, name } of sections) {
    const bots = others.filter((item) => sectionOf(item) === id);
    if (bots.length === 0 && !includeEmptySections) continue;
    groups.push({ key: `section:${id}`, title: name, bots });
  }
  const unassigned = others.filter((item) => sectionOf(item) === null);
  if (unassigned.length > 0) {
    const isAlone = pinned.length === 0 && sections.length === 0;
    const title = isAlone ? null : (labels.unassigned ?? "Unassigned");
    groups.push({ key: "unassigned", title, bots: unassigned });
  }
  return groups;
}

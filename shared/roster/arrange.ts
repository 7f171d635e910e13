import type { RosterChatRef } from "#contract/bots/groups.ts";
import { rosterChatOrder, type RosterItem, sortByPosition } from "./roster.ts";

export interface RosterMove {
  chat: RosterChatRef;
  /** The chat whose place it takes. Without one, a chat that is pinned goes behind all pinned. */
  target?: RosterChatRef | undefined;
  pinned?: boolean | null | undefined;
  /** Null takes the chat out of all sections. */
  sectionId?: string | null | undefined;
}

export interface ArrangedRoster<Bot, Group> {
  bots: Bot[];
  groups: Group[];
  /** What "botSections/reorderChats" is sent. */
  chats: RosterChatRef[];
}

const keyOf = ({ kind, id }: RosterChatRef) => `${kind}:${id}`;

/** Drags or pins one chat. Null when that changes nothing or can't be done. */
export function arrangeRosterChats<Bot extends RosterItem, Group extends RosterItem>(
  bots: readonly Bot[],
  groups: readonly Group[],
  move: RosterMove,
): ArrangedRoster<Bot, Group> | null {
  const chat = { kind: move.chat.kind, id: move.chat.id };
  const old = (chat.kind === "bot" ? bots : groups).find(({ id }) => id === chat.id);
  if (!old) return null;
  const pinned = move.pinned ?? old.pinned ?? false;
  const sectionId = (move.sectionId === undefined ? old.sectionId : move.sectionId) ?? null;

  const moved = keyOf(chat);
  const pinnedKeys = new Set(
    [
      ...bots.map((item) => ({ item, key: `bot:${item.id}` })),
      ...groups.map((item) => ({ item, key: `group:${item.id}` })),
    ]
      .filter(({ item, key }) => (key === moved ? pinned : item.pinned === true))
      .map(({ key }) => key),
  );
  const isPinned = (other: RosterChatRef) => pinnedKeys.has(keyOf(other));

  const order = rosterChatOrder(bots, groups);
  const rest = order.filter((other) => keyOf(other) !== moved);
  // Counted with the moved chat still in its place: so one that is dragged down lands behind its
  // target, and one that is dragged up before it.
  const target = move.target && keyOf(move.target);
  const index = target
    ? order.findIndex((other) => keyOf(other) === target)
    : rest.filter(isPinned).length;
  if (target ? index === -1 || target === moved : !pinned) return null;

  const placed = [...rest.slice(0, index), chat, ...rest.slice(index)];
  const others = placed.filter((other) => !isPinned(other));
  const chats = [
    ...placed.filter(isPinned),
    ...others.filter(({ kind }) => kind === "bot"),
    ...others.filter(({ kind }) => kind === "group"),
  ];
  const keys = chats.map(keyOf);
  const isSamePlace = order.every((other, at) => keyOf(other) === keys[at]);
  const isSameState = pinned === (old.pinned ?? false) && sectionId === (old.sectionId ?? null);
  if (isSamePlace && isSameState) return null;

  const place = <Item extends RosterItem>(kind: RosterChatRef["kind"], items: readonly Item[]) =>
    sortByPosition(
      items.map((item): Item => {
        const key = keyOf({ kind, id: item.id });
        const position = keys.indexOf(key);
        return key === moved ? { ...item, position, pinned, sectionId } : { ...item, position };
      }),
    );
  return { bots: place("bot", bots), groups: place("group", groups), chats };
}

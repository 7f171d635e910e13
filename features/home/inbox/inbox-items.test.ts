/*
 * Checks how spaces become a flat list of headings and chats, and what is read from that list
 * afterwards: keys, signals and the hint to create something. The builders fill in quiet, unpinned
 * chats outside any section, so each case states just what matters to it.
 */
import { expect, test } from "vitest";
import type { SpaceBot, SpaceGroup } from "#contract/bots/spaces.ts";
import type { InboxItem, InboxSpace } from "../types.ts";
import {
  inboxHasNoChats,
  inboxItemKey,
  inboxNeedsCreateHint,
  inboxSignal,
  pinnedInboxChats,
  spaceInboxItems,
} from "./inbox-items.ts";

const chat = { spaceId: "s", pinned: false, sectionId: null, unread: false, preview: "" };
const bot = (id: string, changes: Partial<SpaceBot> = {}): SpaceBot => ({
  ...chat,
  id,
  name: id,
  title: "",
  color: "",
  notifyOnFinish: true,
  parentBotId: null,
  status: "completed",
  runErrorId: null,
  updatedAt: "",
  ...changes,
});
const group = (id: string, changes: Partial<SpaceGroup> = {}): SpaceGroup => ({
  ...chat,
  id,
  name: id,
  members: [],
  updatedAt: "",
  ...changes,
});
const section = (id: string) => ({ id, name: id, position: 0, createdAt: "", updatedAt: "" });
const space = (id: string, changes: Partial<InboxSpace> = {}): InboxSpace => ({
  id,
  name: id,
  isDefault: id === "s",
  bots: [],
  groups: [],
  botSections: [],
  ...changes,
});

/**
 * Section headings show title, count, state and section id, with "-" for no id; everything else
 * shows its key. A space's heading is thus told from a section's.
 */
const shape = (item: InboxItem) =>
  item.type === "heading" && !item.space
    ? `${item.title} ${item.count}${item.collapsed ? " collapsed" : ""} ${item.sectionId ?? "-"}`
    : inboxItemKey(item);

/**
 * The bot and the group share the id "a" on purpose: their keys must still differ, as "a" and
 * "group-a".
 */
const chats = { bots: [bot("a"), bot("b", { sectionId: "work" })], groups: [group("a")] };

// The collapsed section "work" still counts its one chat, though "b" has no row. In the last case
// the section "work" belongs to "x" while "s" is selected, so it has no section id, and it stays
// open because the collapsed key begins with "s:".
test.each<[string, InboxSpace[], string[]]>([
  ["a single space with chats", [space("s", { bots: [bot("a")] })], ["a"]],
  ["a single space without any", [space("s")], ["heading-s"]],
  ["a single space that isn't the default", [space("x", { bots: [bot("a")] })], ["heading-x", "a"]],
  [
    "sections, some of them empty or collapsed",
    [space("s", { ...chats, botSections: [section("work"), section("later")] })],
    ["work 1 collapsed work", "later 0 later", "Unassigned 2 -", "a", "group-a"],
  ],
  [
    "another space than the selected one",
    [space("s"), space("x", { botSections: [section("work")] })],
    ["heading-s", "heading-x", "work 0 -"],
  ],
])("%s", (_case, spaces, expected) => {
  const items = spaceInboxItems(spaces, new Set(["s:section:work"]), "s");
  expect(items.map(shape)).toEqual(expected);
});

test("collapsed sections count as chats, empty ones don't", () => {
  const empty = [space("s", { botSections: [section("work")] })];
  const full = [
    space("s", { bots: [bot("b", { sectionId: "work" })], botSections: [section("work")] }),
  ];
  const collapsed = new Set(["s:section:work"]);
  expect(inboxNeedsCreateHint(spaceInboxItems(empty, collapsed))).toBe(true);
  expect(inboxNeedsCreateHint(spaceInboxItems(full, collapsed))).toBe(false);
  // An empty list has no chats, yet gives no hint.
  expect([inboxHasNoChats([]), inboxNeedsCreateHint([])]).toEqual([true, false]);
});

// Positions 0, 1 and 2 put the group between the two bots, though bots are passed first. The bot
// and the group named "late" must not replace each other.
test("pinned chats stand in the user's order, and their signals add up", () => {
  const pinned = true;
  const bots = [
    bot("late", { pinned, position: 2, status: "waiting_input" }),
    bot("loose", { unread: true }),
    bot("first", { pinned, position: 0, unread: true }),
  ];
  const groups = [group("late", { pinned, position: 1, unread: true })];
  const found = pinnedInboxChats({ bots, groups });
  expect(found).toEqual([
    { kind: "bot", bot: bots[2] },
    { kind: "group", group: groups[0] },
    { kind: "bot", bot: bots[0] },
  ]);
  // Unread are "first" and the group, which makes 2; the bot waiting for input makes 1. "loose" is
  // unread too but isn't pinned, so it adds nothing.
  expect(inboxSignal({ type: "pinned", chats: found })).toEqual({ unread: 2, attention: 1 });
});

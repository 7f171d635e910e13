/*
 * Tests the order of chats, their grouping in the sidebar and the moves that rearrange them. The
 * moves all start from the same small roster and are given to the arranging function, whose result
 * is sorted again by the ordering function. That round trip ties the two modules together: new
 * positions must reproduce the very list of chats that is returned.
 */
import { expect, test } from "vitest";
import { arrangeRosterChats, type RosterMove } from "./arrange.ts";
import { groupBotsForSidebar, rosterChatOrder } from "./roster.ts";

const item = (id: string, position?: number, pinned = false) => ({ id, position, pinned });

test("pinned chats come first, then bots, then groups", () => {
  const bots = [item("A", 2, true), item("C"), item("B", 5), item("D", undefined, true)];
  const groups = [item("G", 1, true), item("H", 0), item("I", 2, true)];
  const ids = rosterChatOrder(bots, groups).map(({ id }) => id);
  expect(ids.join("")).toBe("GAIDBCH");
});

const summary = (...given: Parameters<typeof groupBotsForSidebar>) =>
  groupBotsForSidebar(...given).map(({ key, title, bots }) => [key, title, bots.length]);

test("the sidebar shows headings only where there is something to tell apart", () => {
  const section = { id: "s", name: "Work" };
  expect(summary([item("A")], [])).toEqual([["unassigned", null, 1]]);
  expect(summary([item("A")], [section], { includeEmptySections: true })).toEqual([
    ["section:s", "Work", 0],
    ["unassigned", "Unassigned", 1],
  ]);
  // A and D are pinned, which outweighs A's section. C names a section that isn't in the list, so
  // it counts as unassigned.
  const items = [
    { ...item("A", 2, true), sectionId: "s" },
    { ...item("B"), sectionId: "s" },
    { ...item("C"), sectionId: "gone" },
    item("D", 1, true),
  ];
  const labels = { pinned: "Oben", unassigned: "Rest" };
  expect(summary(items, [section, { id: "t", name: "Empty" }], { labels })).toEqual([
    ["pinned", "Oben", 2],
    ["section:s", "Work", 1],
    ["unassigned", "Rest", 1],
  ]);
  expect(groupBotsForSidebar(items, [])[0]!.bots.map(({ id }) => id)).toEqual(["D", "A"]);
});

/**
 * In order these are P1 P2 B1 B2 B3 G, with positions counted across both kinds.
 */
const bots = [item("P1", 0, true), item("B1", 2), item("B2", 3), item("B3", 4)];
const groups = [item("P2", 1, true), item("G", 5)];
const bot = (id: string) => ({ kind: "bot" as const, id });
const group = (id: string) => ({ kind: "group" as const, id });

// B1 dropped on B3 takes index 4, counted with B1 still there; in the list without B1 that is the
// place behind B3. B3 dropped on P2 lands at index 1 first, but pinned chats are then moved to the
// front, so it ends up third.
test.each<[string, RosterMove, string | undefined]>([
  ["dragged down lands behind", { chat: bot("B1"), target: bot("B3") }, "P1 P2 B2 B3 B1 G"],
  ["dragged up lands before", { chat: bot("B3"), target: bot("B1") }, "P1 P2 B3 B1 B2 G"],
  ["dropped on a pinned chat", { chat: bot("B3"), target: group("P2") }, "P1 P2 B3 B1 B2 G"],
  ["pinned", { chat: bot("B2"), pinned: true }, "P1 P2 B2 B1 B3 G"],
  ["pinned and dropped", { chat: group("G"), target: bot("P1"), pinned: true }, "G P1 P2 B1 B2 B3"],
  ["into a section", { chat: group("P2"), sectionId: "s" }, "P1 P2 B1 B2 B3 G"],
  ["dropped on itself", { chat: bot("B1"), target: bot("B1") }, undefined],
  ["dropped on nothing", { chat: bot("B1"), target: bot("P2") }, undefined],
  ["unpinned to nowhere", { chat: bot("P1"), pinned: false }, undefined],
  ["as it was", { chat: group("P2"), pinned: true, sectionId: null }, undefined],
  ["unknown", { chat: group("B1"), pinned: true }, undefined],
])("a chat that is %s", (_, move, order) => {
  const arranged = arrangeRosterChats(bots, groups, move);
  expect(arranged?.chats.map(({ id }) => id).join(" ")).toBe(order);
  // For a move that is refused both sides are null.
  expect(arranged && rosterChatOrder(arranged.bots, arranged.groups)).toEqual(
    arranged && arranged.chats,
  );
});

// B2 goes behind the two pinned chats and gets 2. The bots' positions skip 1, since the group P2
// holds it.
test("only the moved chat changes its state, and all positions are new", () => {
  const move = { chat: bot("B2"), pinned: true, sectionId: "s" };
  expect(arrangeRosterChats(bots, groups, move)?.bots).toEqual([
    item("P1", 0, true),
    { ...item("B2", 2, true), sectionId: "s" },
    item("B1", 3),
    item("B3", 4),
  ]);
});

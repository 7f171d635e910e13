/*
 * Covers what the inbox does with a chat before the server has caught up: marking, hiding, the
 * actions offered and the queue that sends them. The queue is driven through a helper that logs
 * each performed value.
 */
import { expect, test } from "vitest";
import { createLatestQueue } from "./latest-queue.ts";
import { applyUnreadOverrides, inboxRowActionList, withoutArchiving } from "./row-actions.ts";

const chats = [
  { id: "a", unread: true },
  { id: "b", unread: false },
];

test("only chats that the user marked otherwise are replaced", () => {
  expect(applyUnreadOverrides("bot", chats, new Map())).toBe(chats);
  const overrides = new Map([
    ["bot:a", false],
    ["bot:b", false],
    ["group:b", true],
  ]);
  // Bot a turns from unread to read. Bot b already is what its override says and keeps its object,
  // and the override for group b must not reach the bot with the same id.
  const marked = applyUnreadOverrides("bot", chats, overrides);
  expect(marked).toEqual([{ id: "a", unread: false }, chats[1]]);
  expect(marked[1]).toBe(chats[1]);
});

test("a chat that is being archived is gone, one of the other kind stays", () => {
  expect(withoutArchiving("bot", chats, new Set())).toBe(chats);
  expect(withoutArchiving("bot", chats, new Set(["bot:a", "group:b"]))).toEqual([chats[1]]);
});

test("a chat offers what it isn't yet", () => {
  expect(inboxRowActionList({ unread: true, pinned: false })).toEqual(["read", "archive", "pin"]);
  expect(inboxRowActionList({ unread: false, pinned: true })).toEqual([
    "unread",
    "archive",
    "unpin",
  ]);
});

/** Sends these at once; gives what was performed, with "done" for the end. */
async function send(values: boolean[], fails = false) {
  const log: unknown[] = [];
  const queue = createLatestQueue<boolean>();
  const perform = async (value: boolean) => {
    log.push(value);
    await Promise.resolve();
    if (fails) throw new Error("offline");
  };
  // All sends start before the first one ends, so the later ones only replace the waiting value.
  const sends = values.map((value) => queue.send("a", value, perform, () => void log.push("done")));
  const results = await Promise.allSettled(sends);
  return [...log, ...results.map(({ status }) => status)];
}

test("of several wishes only the last is sent after the one in flight", async () => {
  const ok = "fulfilled";
  // The last wish equals the one in flight, so nothing more is sent.
  expect(await send([true, false, true])).toEqual([true, "done", ok, ok, ok]);
  expect(await send([true, false])).toEqual([true, false, "done", ok, ok]);
  // A failure drops the waiting false. Only the first caller hears of it, since the other's
  // promise had nothing to wait for.
  expect(await send([true, false], true)).toEqual([true, "done", "rejected", ok]);
});

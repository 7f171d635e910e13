/*
 * Checks how archived chats are loaded over every space and for the selected one, with answers
 * chosen by path and space header. The first test has one list fail in one space, the second the
 * list of spaces itself.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { answerRequests, json } from "#tests/network.ts";
import { saveApiBase } from "../account/server-change.ts";
import { saveSessionToken } from "../session/session.ts";
import { selectedSpaceId, selectSpace } from "../session/space.ts";
import { archivedChatCounts, loadAllArchivedChats, loadArchivedChats } from "./archived-chats.ts";

// The server goes first, since `saveSessionToken` can throw while none is known.
beforeEach(async () => {
  await saveApiBase("agents.example");
  await saveSessionToken("mine");
  await selectSpace("home");
});
afterEach(() => void vi.unstubAllGlobals());

test("one space that fails leaves its kind of chat out, and the selected space alone", async () => {
  const spaces = ["home", "work"].map((id) => ({ id, bots: [], groups: [], botSections: [] }));
  answerRequests(({ path, headers }) => {
    const space = headers.get("x-tovela-space-id");
    if (path === "/rpc/spaces/list") return json({ current: spaces[0], spaces });
    if (path === "/rpc/groups/listArchived") return json([{ id: `group of ${space}` }]);
    // `loadAllArchivedChats` hands over a context for each space, so `loadArchivedChats` sets
    // `skipSpaceAuthRecovery` for this 401.
    return space === "work" ? json({ message: "Busy" }, { status: 401 }) : json([{ id: "bot" }]);
  });
  const chats = await loadAllArchivedChats();
  expect(chats).toMatchObject({
    bots: null,
    groups: [
      { id: "group of home", spaceId: "home" },
      { id: "group of work", spaceId: "work" },
    ],
    error: new Error("Busy"),
  });
  // `bots` is null, so the earlier 3 stays; the two groups replace the 1.
  expect(archivedChatCounts({ bots: 3, groups: 1 }, chats)).toEqual({ bots: 3, groups: 2 });
  expect(selectedSpaceId()).toBe("home");
  // Without a context no `spaceId` is added to the chats.
  expect(await loadArchivedChats()).toEqual({
    bots: [{ id: "bot" }],
    groups: [{ id: "group of home" }],
  });
});

test("without the list of spaces there is nothing, but no exception", async () => {
  answerRequests(() => json({ message: "Busy" }, { status: 500 }));
  expect(await loadAllArchivedChats()).toEqual({
    bots: null,
    groups: null,
    error: expect.objectContaining({ message: "Busy" }),
  });
});

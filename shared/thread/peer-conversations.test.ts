/*
 * Runs the page loop against an in-memory pager and a page that never answers, then groups the
 * loaded messages by the other bot.
 */
import { expect, test } from "vitest";
import { loadPeerHistory, peerConversations } from "./peer-conversations.ts";

const received = (id: string, fromBotId: string, createdAt: string) => ({
  id,
  threadId: "t",
  seq: 0,
  role: "bot" as const,
  createdAt,
  blocks: [{ kind: "bot_message_received" as const, fromBotId, fromBotName: fromBotId, text: id }],
});

test("a history is loaded page by page and read by conversation", async () => {
  // Keys are the cursors asked for: undefined gives page three and cursor 2, then 2 gives 1, and
  // null ends the loop. The newest page comes first, so the expected order proves that older pages
  // are put in front.
  const pages = new Map([
    [undefined, { messages: [received("three", "a", "3")], olderCursor: 2 }],
    [2, { messages: [received("two", "b", "2")], olderCursor: 1 }],
    [1, { messages: [received("one", "a", "1")], olderCursor: null }],
  ]);
  const messages = await loadPeerHistory({
    signal: new AbortController().signal,
    loadPage: async (cursor) => pages.get(cursor) ?? { messages: [] },
  });
  expect(messages.map(({ id }) => id)).toEqual(["one", "two", "three"]);
  expect(peerConversations(messages)).toMatchObject([
    { peerBotId: "a", lastText: "three", lastAt: "3", messages: [{ text: "one" }, {}] },
    { peerBotId: "b", lastText: "two" },
  ]);
});

test("a page that takes too long fails the whole load", async () => {
  const load = loadPeerHistory({
    signal: new AbortController().signal,
    loadPage: (_cursor, signal) =>
      new Promise((_resolve, reject) => {
        // Settles only through its signal, so the load can end only by the 1 ms page deadline.
        signal.addEventListener("abort", () => reject(signal.reason));
      }),
    pageTimeoutMs: 1,
  });
  await expect(load).rejects.toThrow("Request timed out");
});

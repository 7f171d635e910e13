/*
 * Checks when an answer that was asked for ahead may stand in for a new request: once, in the
 * space it was asked for, and until there is news of a chat.
 */
import { expect, test } from "vitest";
import { rpc } from "#client/api/rpc.ts";
import { selectSpace } from "#client/session/space.ts";
import { notifyChatNews } from "#client/stores/chat-news.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { askInbox, askInboxAhead } from "./ask-inbox.ts";

serviceForEachTest({ upTo: "session" });

const names = async () => (await askInbox())[0].current.bots.map(({ name }) => name);

test("an answer that was asked for ahead serves one load, and only in its own space", async () => {
  const { spaces, current } = await rpc("spaces/list");
  const { id: botId, name } = current.bots[0]!;
  await askInboxAhead();
  await selectSpace(spaces.find(({ id }) => id !== current.id)!.id);
  // Young enough, but asked for in another space, so a new request is made.
  expect(await names()).not.toContain(name);

  await selectSpace(current.id);
  await askInboxAhead();
  expect(await names()).toContain(name);
  await rpc("bots/archive", { botId });
  // The call before took the answer and emptied its place, so this one asks again and misses the
  // archived bot.
  expect(await names()).not.toContain(name);
});

test("an answer from before a chat was read is dropped", async () => {
  const { id: botId } = (await rpc("spaces/list")).current.bots.find(({ unread }) => unread)!;
  await askInboxAhead();
  await rpc("threads/markRead", { botId });
  // Without this the answer would pass as fresh for 5000 ms and might still show the chat as
  // unread.
  notifyChatNews();
  const [{ current }] = await askInbox();
  expect(current.bots.find(({ id }) => id === botId)?.unread).toBe(false);
});

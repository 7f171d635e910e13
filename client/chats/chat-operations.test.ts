/*
 * Runs the chat operations against a test service and watches who hears of them. Listeners on the
 * chat lists and on the archive write into one array, so both the number and the order of the
 * signals can be compared. The search inbox is filled from the server before each test, because
 * the operations add to it and take from it. The last two tests cover what follows from muting a
 * bot and from changing space or account halfway through a creation.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { notifications } from "#platform/device/notifications.ts";
import { person, serviceForEachTest } from "#tests/service.ts";
import { signUp } from "../account/sign-in.ts";
import { HttpError } from "../api/http-error.ts";
import { rpc } from "../api/rpc.ts";
import { selectSpace } from "../session/space.ts";
import { onArchivedChatsChanged } from "../stores/archived-chats.ts";
import { onChatNews } from "../stores/chat-news.ts";
import { getSearchInbox, setSearchInbox } from "../stores/search-inbox.ts";
import * as operations from "./chat-operations.ts";

const service = serviceForEachTest({ upTo: "space" });

let heard: string[];
let stops: (() => void)[];
beforeEach(async () => {
  heard = [];
  stops = [
    onChatNews(() => void heard.push("lists")),
    onArchivedChatsChanged(() => void heard.push("archive")),
  ];
  setSearchInbox((await rpc("spaces/list")).spaces);
});
afterEach(() => {
  for (const stop of stops) stop();
  vi.restoreAllMocks();
});

/**
 * Looks through every space of the search inbox, bots and groups alike.
 */
const isFound = (id: string) =>
  getSearchInbox().some(({ bots, groups }) => [...bots, ...groups].some((chat) => chat.id === id));

test("whoever shows a chat hears of each change", async () => {
  const { bot, isFirst } = await operations.createBot({ name: "Vera" });
  const group = await operations.createGroup({ name: "Two", botIds: [bot.id, service.botId] });
  expect([isFirst, isFound(bot.id), isFound(group.id)]).toEqual([false, true, true]);
  expect(await operations.updateBot(bot, { name: "Ava" })).toMatchObject({ name: "Ava" });
  expect(await operations.updateGroup(group, { pinned: true })).toMatchObject({ pinned: true });
  await operations.clearChat(bot.id);
  // Two creations, two updates and one clearing make five signals, none of them for the archive.
  // The splice also empties the array, so the next count starts at zero.
  expect(heard.splice(0)).toEqual(Array.from({ length: 5 }, () => "lists"));

  await operations.archiveChat("group", group);
  expect(isFound(group.id)).toBe(false);
  await operations.restoreChat("group", group);
  await operations.removeGroup(group.id);
  await operations.removeBot(bot.id, true);
  expect(isFound(bot.id)).toBe(false);
  // Archiving, restoring and the two removals each tell the lists first and then the archive.
  expect(heard).toEqual(Array.from({ length: 4 }, () => ["lists", "archive"]).flat());
});

test("a change that is refused is told to nobody", async () => {
  await service.fault({ procedure: "bots/archive", status: 403 });
  const refused = operations.archiveChat("bot", { id: service.botId });
  await expect(refused).rejects.toBeInstanceOf(HttpError);
  // The refusal is thrown before the inbox or a listener is touched, so the bot can still be
  // found.
  expect([isFound(service.botId), heard]).toEqual([true, []]);
});

test("the notifications of a bot go when it is muted, in whatever space it is", async () => {
  const { spaces } = await rpc("spaces/list");
  // A bot outside the selected space, so the update has to travel with that bot's own space.
  const other = spaces.find(({ id }) => id !== service.spaceId)!.bots[0]!;
  const { threadId } = await operations.updateBot(other, { notifyOnFinish: true });
  vi.spyOn(notifications, "shown").mockResolvedValue([{ id: "n", data: { threadId } }]);
  const dismiss = vi.spyOn(notifications, "dismiss").mockResolvedValue();
  // A new name leaves notifyOnFinish undefined, which must not count as muting.
  await operations.updateBot(other, { name: "Iris" });
  expect(dismiss).not.toHaveBeenCalled();
  await operations.updateBot(other, { notifyOnFinish: false });
  expect(dismiss).toHaveBeenCalledWith("n");
});

test("a bot is made in the space in which it was asked for, and never for the next person", async () => {
  const { spaces } = await rpc("spaces/list");
  const changes = [
    () => selectSpace(spaces.find(({ id }) => id !== service.spaceId)!.id),
    () => signUp("bea@example.com", person.password, "Bea"),
  ];
  const outcomes = [];
  for (const change of changes) {
    await selectSpace(service.spaceId);
    // Holding back the list keeps the creation waiting at its first step, so the change of space
    // or person falls between the request and the creation itself.
    await service.fault({ procedure: "bots/list", held: true });
    const creation = operations.createBot({ name: "Vera" });
    await change();
    await service.release();
    // A creation that fails becomes its error text, so both outcomes fit in one array.
    outcomes.push(await creation.then(({ bot }) => bot.spaceId, String));
  }
  // Another space selected meanwhile doesn't move the bot, but another person signing in makes the
  // creation fail.
  expect(outcomes).toEqual([service.spaceId, "Error: Something went wrong. Try again."]);
});

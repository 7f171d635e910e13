/*
 * Tests edits of bots, groups and sections through calls to a server that is opened anew for each
 * test. The tests take their ids from the list of spaces, change something, and compare the answer
 * or a second list with the first. They expect refused edits to show as status codes, and changes
 * across spaces to leave the order untouched.
 */
import { afterEach, beforeEach, expect, test } from "vitest";
import type { SpaceNavigation } from "#contract/bots/spaces.ts";
import { open } from "../test-client.ts";

let client: Awaited<ReturnType<typeof open>>;
// The void drops the assigned client, so the hook yields nothing; vitest would take a returned
// function for a cleanup.
beforeEach(async () => void (client = await open()));
afterEach(() => client.server.close());

const list = (): Promise<SpaceNavigation> => client.call("spaces/list");

test("an update keeps what it doesn't name, and refuses an edit of outdated instructions", async () => {
  const [bot] = (await list()).current.bots;
  const botId = bot!.id;
  await client.call("bots/update", { botId, instructions: "Be brief", expectedInstructions: "" });
  // Names only one field, so the instructions set just before have to survive, along with the
  // history entry for the empty ones they replaced.
  const updated = await client.call("bots/update", { botId, notifyOnFinish: false });
  expect(updated).toEqual({
    ...bot,
    instructions: "Be brief",
    instructionHistory: [expect.objectContaining({ instructions: "" })],
    notifyOnFinish: false,
  });
  // The instructions are "Be brief" by now, so an edit that still expects the empty ones
  // conflicts.
  const stale = { botId, instructions: "Be long", expectedInstructions: "" };
  expect((await client.post("bots/update", stale)).status).toBe(409);
});

test("a section is made around a chat, and releases its chats when it goes", async () => {
  const { bots, groups } = (await list()).current;
  const { id } = await client.call("botSections/create", { groupId: groups[0]!.id, name: "Fun" });
  // The section now holds the group it was made around and this bot, hence one of each in the
  // count below.
  await client.call("bots/update", { botId: bots[1]!.id, sectionId: id });
  const removed = await client.call("botSections/remove", { sectionId: id });
  expect(removed).toEqual({ id, releasedBots: 1, releasedGroups: 1 });
  // Searching the whole answer as text catches the section itself as well as a chat that still
  // refers to it.
  expect(JSON.stringify(await list())).not.toContain(id);
});

test("nothing of another space can be drawn into this one", async () => {
  const { current, spaces } = await list();
  // Reversed, so that a refused reorder would show if any of it had been written. The foreign bot
  // comes last for the same reason: the valid ones are reached before it.
  const own = current.bots.map(({ id }) => id).toReversed();
  const foreign = spaces.find(({ id }) => id !== current.id)!.bots[0]!.id;
  const chats = [...own, foreign].map((id) => ({ kind: "bot", id }));
  const members = { groupId: current.groups[0]!.id, botIds: [own[0], foreign] };
  const refusals = await Promise.all([
    client.post("botSections/reorderChats", { chats }),
    client.post("groups/update", members),
    client.post("bots/update", { botId: own[0], sectionId: "elsewhere" }),
  ]);
  // One 404 for each request: a foreign chat in the order, a foreign member in a group, and an
  // unknown section.
  expect(refusals.map(({ status }) => status)).toEqual([404, 404, 404]);
  const positions = ({ bots }: typeof current) => bots.map(({ position }) => position);
  expect(positions((await list()).current)).toEqual(positions(current));
});

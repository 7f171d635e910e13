import { beforeEach, expect, test } from "vitest";
import { rpc } from "#client/api/rpc.ts";
import { selectSpace } from "#client/session/space.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { askOpenedThread, askThreadAhead } from "./ask-thread.ts";

serviceForEachTest();

let botId: string;
let otherBotId: string;
let otherSpaceId: string;
beforeEach(async () => {
  const { current, spaces } = await rpc("spaces/list");
  [botId, otherBotId] = [current.bots[0]!.id, current.bots[1]!.id];
  otherSpaceId = spaces.find(({ id }) => id !== current.id)!.id;
});

const cursorOf = async (chat = { botId }) => (await askOpenedThread(chat)).cursor;
const write = (clientNonce: string) => rpc("threads/send", { botId, text: "silence", clientNonce });

test("what a tap has asked for serves the chat that it opens, once", async () => {
  const before = (await rpc("threads/get", { botId })).cursor;
  askThreadAhead({ botId });
  await askOpenedThread({ botId: otherBotId });
  await write("first");
  expect(await cursorOf()).toBeGreaterThan(before); // another chat was opened in between

  const written = await cursorOf();
  askThreadAhead({ botId });
  await rpc("threads/get", { botId }); // the server has answered both
  await write("second");
  expect(await cursorOf()).toBe(written);
  expect(await cursorOf()).toBeGreaterThan(written!);
});

test("an answer for another space is of no use", async () => {
  askThreadAhead({ botId });
  await selectSpace(otherSpaceId);
  await expect(askOpenedThread({ botId })).rejects.toThrow(/not found/i);
});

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

const write = (text: string) => rpc("threads/send", { botId, text, clientNonce: text });
/** What the person has written in the chat, as it opens. The bot stays silent. */
const written = async () => {
  const { messages } = await askOpenedThread({ botId });
  return messages.flatMap(({ clientNonce }) => clientNonce ?? []);
};

test("what a tap has asked for serves the chat that it opens, once", async () => {
  askThreadAhead({ botId });
  await askOpenedThread({ botId: otherBotId });
  await write("silence 1");
  expect(await written()).toEqual(["silence 1"]); // another chat was opened in between

  askThreadAhead({ botId });
  await rpc("threads/get", { botId }); // the server has answered both
  await write("silence 2");
  expect(await written()).toEqual(["silence 1"]);
  expect(await written()).toEqual(["silence 1", "silence 2"]);
});

test("an answer for another space is of no use", async () => {
  askThreadAhead({ botId });
  await selectSpace(otherSpaceId);
  await expect(askOpenedThread({ botId })).rejects.toThrow(/not found/i);
});

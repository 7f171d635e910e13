import { setTimeout as sleep } from "node:timers/promises";
import { expect, onTestFinished, test, vi } from "vitest";
import { secureStore } from "#platform/device/secure-store.ts";
import { newClientId } from "#shared/composer/client-id.ts";
import { resolveComposerSendPlan } from "#shared/composer/send-plan.ts";
import { alerts } from "#tests/alerts.ts";
import { answerNext } from "#tests/next-answer.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { forgetSession } from "../account/sign-out.ts";
import { captureApiRequestContext } from "../api/request-context.ts";
import { rpc } from "../api/rpc.ts";
import { VERIFIED_SCOPE_KEY } from "../session/session.ts";
import { selectSpace } from "../session/space.ts";
import { prepareUnsentSends } from "./outbox-scope.ts";
import { listUnsentSends } from "./outbox.ts";
import { createUnsentSend, queueUnsentSend } from "./queue-send.ts";
import { startUnsentSends } from "./retry-triggers.ts";
import { giveBackStrandedSends } from "./stranded-sends.ts";

vi.mock("#platform/controls/alert.tsx", () => import("#tests/alerts.ts"));
const copied = vi.hoisted(() => new Array<string>());
vi.mock(import("#platform/device/clipboard.ts"), () => ({
  copyText: async (text) => copied.push(text) > 0,
}));

const service = serviceForEachTest();

/** Leaves a message in the selected space that waits for its person. */
async function writeFailing(text: string, chat: { botId?: string; groupId?: string } = service) {
  await service.fault({ procedure: "threads/send", status: 500 });
  await prepareUnsentSends();
  const { botId, groupId } = chat;
  const entry = createUnsentSend(
    {
      originThreadKey: groupId ?? botId ?? "",
      displayText: text,
      initialBotTarget: botId,
      botTarget: botId,
      groupTarget: groupId,
      reroutedToGroup: false,
      plan: resolveComposerSendPlan({ text, mentions: [], hasAttachments: false }),
      attachments: [],
    },
    newClientId,
  );
  await queueUnsentSend(entry);
  alerts.splice(0);
}

/** Leaves one in a new space, which is selected. Returns what deletes the space as another device does. */
async function writeInNewSpace(text: string) {
  const requestContext = await captureApiRequestContext();
  const { id: spaceId } = await rpc("spaces/create", { name: "Garden" });
  await selectSpace(spaceId);
  const { id: botId } = await rpc("bots/create", { name: "Fern" });
  await writeFailing(text, { botId });
  return () => rpc("spaces/remove", { spaceId }, { requestContext });
}

const removeBot = () => rpc("bots/remove", { botId: service.botId, deleteMemories: false });
const states = () => listUnsentSends().map(({ state }) => state);
const question = { message: "This chat was deleted.\n\nhello" };
const press = (name: string) =>
  alerts
    .shift()
    ?.buttons.find(({ text }) => text === name)
    ?.onPress?.();

test.for([
  [
    "a deleted space",
    async () => {
      const remove = await writeInNewSpace("hello");
      await remove();
    },
  ],
  [
    "the chat of a deleted bot",
    async () => {
      await writeFailing("hello");
      await removeBot();
    },
  ],
  [
    "a deleted group",
    async () => {
      const botIds = (await rpc("bots/list")).map(({ id }) => id);
      const { id: groupId } = await rpc("groups/create", { name: "Team", botIds });
      await writeFailing("hello", { groupId });
      await rpc("groups/remove", { groupId });
    },
  ],
] as const)(
  "what waits in %s is given back once, and can't be sent but copied",
  async ([, strand]) => {
    await strand();
    await Promise.all([giveBackStrandedSends(), giveBackStrandedSends()]);
    expect(alerts).toMatchObject([question]);
    press("Copy");
    await vi.waitFor(() => expect(copied.splice(0)).toEqual(["hello"]));
    await giveBackStrandedSends(); // as when the app comes back
    expect(alerts).toEqual([]);
    expect(listUnsentSends()).toMatchObject([
      { state: "refused", error: "This chat was deleted." },
    ]);
  },
);

test("messages that are on their way to a deleted chat come back in one question", async () => {
  for (const text of ["one", "two", "three"]) await writeFailing(text);
  await removeBot();
  await Promise.all(listUnsentSends().map((entry) => queueUnsentSend(entry)));
  await giveBackStrandedSends();
  expect(alerts).toMatchObject([{ message: "This chat was deleted.\n\none\n\ntwo\n\nthree" }]);
});

test("the text goes with its session, and nobody copies it afterwards", async () => {
  await writeFailing("hello");
  await removeBot();
  await giveBackStrandedSends();
  const buttons = alerts.flatMap((alert) => alert.buttons);
  expect(buttons).toHaveLength(3);
  await forgetSession();
  expect(alerts).toEqual([]);
  for (const { onPress } of buttons) onPress?.();
  await new Promise(setImmediate);
  expect(copied).toEqual([]);
});

test.for([
  ["spaces/list", 401],
  ["spaces/list", 403],
  ["spaces/list", 503],
  ["threads/get", 401],
  ["threads/get", 403],
  ["threads/get", 503],
] as const)(
  "a chat isn't taken for deleted when %s answers with %i",
  async ([procedure, status]) => {
    await writeFailing("hello");
    await removeBot();
    await service.fault({ procedure, status });
    await giveBackStrandedSends().catch(() => {});
    expect([alerts, states()]).toEqual([[], ["failed"]]);
  },
);

test("a server that can't find chats for now is asked about them again once it is back, and not at once", async () => {
  const other = (await rpc("bots/list")).find(({ id }) => id !== service.botId)!.id;
  await writeFailing("hello");
  await removeBot();
  await writeFailing("to an archived one", { botId: other });
  await rpc("bots/archive", { botId: other });
  for (let round = 0; round < 10; round += 1) {
    await service.fault({ procedure: "threads/get", status: 503 }); // about the first chat
    await service.fault({ procedure: "threads/get" }); // about the other one
  }
  await service.fault({ procedure: "spaces/list", held: true });
  const stop = startUnsentSends();
  await service.fault({ procedure: "me", status: 503 });
  await rpc("me").catch(() => {});
  await service.release(); // by this answer, the server seems to be back
  await sleep(500);
  expect(alerts).toEqual([]);

  await service.stop();
  await service.start();
  await rpc("me");
  await vi.waitFor(() => expect(alerts).toMatchObject([question]));
  stop();
});

test("a chat that the server never finds doesn't keep it from the others", async () => {
  await writeFailing("to an archived one");
  await rpc("bots/archive", { botId: service.botId });
  const { id: botId } = await rpc("bots/create", { name: "Fern" });
  await writeFailing("hello", { botId });
  await rpc("bots/remove", { botId, deleteMemories: false });
  const send = fetch;
  const answers = vi.spyOn(globalThis, "fetch");
  onTestFinished(() => answers.mockRestore());
  answers.mockImplementation(async (url, init) => {
    const asked = JSON.stringify([url, init?.body]);
    const isAboutFirst = asked.includes("threads/get") && asked.includes(service.botId);
    return isAboutFirst ? new Response(null, { status: 503 }) : send(url, init);
  });
  await giveBackStrandedSends();
  await rpc("me"); // the server is back
  await giveBackStrandedSends();
  expect(alerts).toMatchObject([question]);
});

test("what waits for an archived bot goes on waiting", async () => {
  await writeFailing("hello");
  await rpc("bots/archive", { botId: service.botId });
  await giveBackStrandedSends();
  expect([alerts, states()]).toEqual([[], ["failed"]]);
});

test("a deleted space gives back what waits there, though another is selected meanwhile", async () => {
  const remove = await writeInNewSpace("hello");
  const isStarted = answerNext("spaces/list", await rpc("spaces/list"));
  const stop = startUnsentSends();
  await isStarted;
  const { read } = secureStore;
  const isSelected = Promise.withResolvers<void>();
  const reading = vi.spyOn(secureStore, "read").mockImplementation(async (key) => {
    if (key === VERIFIED_SCOPE_KEY) await isSelected.promise;
    return read(key);
  });
  await remove();
  const { current } = await rpc("spaces/list"); // refused for the old space, then repeated
  await vi.waitFor(() => expect(reading).toHaveBeenCalledWith(VERIFIED_SCOPE_KEY));
  await selectSpace(current.id);
  isSelected.resolve();
  await vi.waitFor(() => expect(alerts).toMatchObject([question]));
  stop();
});

test("a message in a space that is newer than the list isn't taken for one in a deleted space", async () => {
  await writeFailing("in the old space");
  const list = Promise.withResolvers<unknown>();
  const asked = answerNext("spaces/list", list.promise);
  const givingBack = giveBackStrandedSends();
  await asked;
  const old = await rpc("spaces/list");
  await writeInNewSpace("in the new space");
  list.resolve(old);
  await givingBack;
  expect(alerts).toEqual([]);
});

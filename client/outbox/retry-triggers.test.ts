/*
 * Runs the outbox against a test service and a real folder, and checks that messages arrive once,
 * in order, through faults, restarts and an app that dies in mid-write. Each test calls launch,
 * which loads the client modules afresh over the same folder and returns a small set of actions on
 * them. Typically service.fault is set first, then write queues a message, and entries and
 * received show what the client still holds and what the server got. A second launch on the same
 * folder plays the restart, so only what was stored carries over. The questions object and
 * timeoutMs are shared by the launches of a test.
 */
import { setTimeout as sleep } from "node:timers/promises";
import { beforeEach, expect, test, vi } from "vitest";
import type { Files } from "#platform/device/files.ts";
import { resolveComposerSendPlan } from "#shared/composer/send-plan.ts";
import { diskFiles } from "#tests/disk-files.ts";
import { serviceForEachTest } from "#tests/service.ts";

const service = serviceForEachTest({ upTo: "nothing" });

/** What the person is asked, and the button that they press. */
const questions = vi.hoisted(() => ({ asked: new Array<string>(), answer: "" }));
// Vitest moves this call above the imports, so what the factory uses has to come from vi.hoisted.
// It also lies outside the client modules, so the questions outlive the resets in launch.
vi.mock(import("#platform/controls/alert.tsx"), async (original) => ({
  ...(await original()),
  askAlert: async (_, message, buttons) => {
    questions.asked.push(message);
    return buttons.findIndex(({ text }) => text === questions.answer);
  },
}));

/** For how long the client waits for an answer. */
let timeoutMs: number | undefined;

// A test that fails halfway may leave its short timeout set, and a stored session would make
// launch skip the sign-up.
beforeEach(() => {
  localStorage.clear();
  timeoutMs = undefined;
});

/** Starts the app anew: what is not on the disk or in the key store is gone. */
async function launch(files: Files = diskFiles(service.folder), isRunning = () => true) {
  // The outbox keeps its list, epoch and restored flag in module variables. Only a reset followed
  // by dynamic imports gives new ones; a static import at the top would keep the old state.
  vi.resetModules();
  const { configureUnsentSends, listUnsentSends } = await import("./outbox.ts");
  const { createOutboxDisk } = await import("./outbox-disk.ts");
  const { prepareUnsentSends } = await import("./outbox-scope.ts");
  const { deliveryAdapter, startUnsentSends } = await import("./retry-triggers.ts");
  const { createUnsentSend, discardUnsentSend, queueUnsentSend } = await import("./queue-send.ts");
  const { sendWaitingMessages } = await import("./drain.ts");
  const { newClientId } = await import("#shared/composer/client-id.ts");
  const { loadApiBase, saveApiBase } = await import("../account/server-change.ts");
  const { signUp } = await import("../account/sign-in.ts");
  const { loadSessionToken } = await import("../session/session.ts");
  const { changePassword } = await import("../account/account.ts");
  const { rpc } = await import("../api/rpc.ts");

  // Never settles: an app that has ended sees neither an answer nor an error, so its outbox can't
  // react to either.
  const ended = new Promise<never>(() => {});
  configureUnsentSends({
    ...deliveryAdapter,
    disk: createOutboxDisk(files),
    async request(procedure, input, _, spaceId) {
      // Asked both before and after the request, since the app may end while the answer is on its
      // way. The server has then handled a message whose sender never learns of it.
      if (!isRunning()) return ended;
      const answer = await deliveryAdapter.request(procedure, input, { timeoutMs }, spaceId);
      return isRunning() ? answer : ended;
    },
  });
  await loadApiBase();
  // Only a launch without a stored session signs up. Later ones go on as the same person, without
  // which the stored messages would not be in scope.
  if (!(await loadSessionToken())) {
    await saveApiBase(service.url);
    await signUp("ada@example.com", "correct horse", "Ada");
    const { scope, version } = await rpc("aiConsent/status");
    await rpc("aiConsent/allow", { scope, version, keys: ["model:example"] });
  }
  const { current } = await rpc("spaces/list");
  const botId = current.bots[0]!.id;

  return {
    removeBot: () => rpc("bots/remove", { botId, deleteMemories: false }),
    changePassword,
    entries: listUnsentSends,
    discard: discardUnsentSend,
    prepare: prepareUnsentSends,
    drain: sendWaitingMessages,
    start: () => startUnsentSends(),
    async write(text: string, fileNames: string[] = []) {
      await prepareUnsentSends();
      const entry = createUnsentSend(
        {
          originThreadKey: botId,
          displayText: text,
          botTarget: botId,
          reroutedToGroup: false,
          plan: resolveComposerSendPlan({ text, mentions: [], hasAttachments: false }),
          attachments: fileNames.map((name) => ({
            id: name,
            name,
            mimeType: "text/plain",
            contentBase64: btoa(name),
          })),
        },
        newClientId,
      );
      // False does not mean lost: the message may still be queued for a later drain.
      return queueUnsentSend(entry);
    },
    /** What the person has written, as the server has it: text, then files. */
    async received() {
      const { messages } = await rpc("threads/get", { botId });
      const [, ...own] = messages.filter(({ role }) => role === "user"); // the first is in every chat
      // The parts are sorted as strings, so expected texts are in alphabetical order and not in
      // block order: "one" with a.txt and b.txt reads "a.txt b.txt one".
      return own.map(({ blocks }) =>
        blocks
          .map((block) => (block.kind === "text" ? block.text : "name" in block ? block.name : ""))
          .toSorted()
          .join(" "),
      );
    },
  };
}

test.each([
  ["its answer is lost", { lost: true }],
  ["its answer comes after the client gave up", { held: true }],
  ["the server is overloaded", { status: 503 }],
])("a message arrives once when %s", async (_, fault) => {
  const app = await launch();
  await service.fault({ procedure: "threads/send", ...fault });
  timeoutMs = 300;
  expect(await app.write("one")).toBe(false);
  expect(app.entries().map(({ state }) => state)).toEqual(["queued"]);
  timeoutMs = undefined;
  await app.drain(true);
  // Let go only after the retry, so that in the held case the server has both requests to deal
  // with. A duplicate would show up below as a second "one".
  await service.release();
  expect(await app.write("two")).toBe(true);
  expect(await app.received()).toEqual(["one", "two"]);
  expect(app.entries()).toEqual([]);
});

test("what was written without a network is sent in order as soon as there is one", async () => {
  const app = await launch();
  await service.fault({ procedure: "artifacts/create", status: 503 });
  await app.write("one", ["a.txt", "b.txt"]);
  // Has no files and meets no fault of its own, yet must stay queued: it may not overtake the
  // message before it.
  await app.write("two");
  expect(app.entries().map(({ state }) => state)).toEqual(["queued", "queued"]);

  const stop = app.start();
  await app.received(); // any call shows that the server is back
  await vi.waitFor(() => expect(app.entries()).toEqual([]));
  stop();
  expect(await app.received()).toEqual(["a.txt b.txt one", "two"]);
});

test("a server that refuses every message for now is not asked again at once", async () => {
  const app = await launch();
  // Far more refusals than a patient client uses up. One that retried at once each time could run
  // through all 20 within the half second below, and its message would get through.
  await service.fault({ procedure: "threads/send", status: 503, times: 20 });
  await app.write("one");
  const stop = app.start();
  await app.received(); // its answer shows that the server can be reached
  await sleep(500);
  stop();
  expect(app.entries()).toMatchObject([{ state: "queued" }]);
});

test("what was deleted on a full disk is not sent once the app has been in front again", async () => {
  const page = Object.assign(new EventTarget(), { visibilityState: "visible" });
  vi.stubGlobal("document", page);
  const files = diskFiles(service.folder);
  const app = await launch(files);
  const stop = app.start();
  await service.fault({ procedure: "threads/send", status: 503 });
  await app.write("a secret");
  // The deletion then reaches the list in memory but not the disk, which still holds the message.
  const full = vi.spyOn(files, "writeText").mockImplementation(() => {
    throw new Error("No space left on device");
  });
  app.discard(app.entries()[0]!);
  // There has to be room again before the page comes to the front, or the shortened list could not
  // be written then either.
  full.mockRestore();
  page.dispatchEvent(new Event("visibilitychange"));
  stop();
  vi.unstubAllGlobals();

  const next = await launch();
  await next.prepare();
  expect(next.entries()).toEqual([]);
});

test("a tab that wakes up leaves alone what another has stored meanwhile", async () => {
  const page = Object.assign(new EventTarget(), { visibilityState: "visible" });
  vi.stubGlobal("document", page);
  const files = diskFiles(service.folder);
  const app = await launch(files);
  await app.prepare();
  const stop = app.start();
  files.writeText("documents/outbox/sends-v4.json", "another tab's");
  page.dispatchEvent(new Event("visibilitychange"));
  stop();
  // Lets pending promise callbacks run first, so that a late write would be caught by the check.
  await new Promise(setImmediate);
  vi.unstubAllGlobals();
  expect(files.readText("documents/outbox/sends-v4.json")).toBe("another tab's");
});

test("a message leaves by itself when the pause that the server asked for is over", async () => {
  const app = await launch();
  await service.fault({ procedure: "threads/send", status: 429, retryAfter: "1" });
  expect(await app.write("one")).toBe(false);
  expect(app.entries().map(({ state }) => state)).toEqual(["queued"]);
  // Neither start nor drain is called here, so the queue has to come back by itself.
  await vi.waitFor(() => expect(app.entries()).toEqual([]));
  expect(await app.received()).toEqual(["one"]);
});

test("what waits while the password is changed leaves under the new session", async () => {
  const app = await launch();
  await service.fault({ procedure: "threads/send", status: 503 });
  await app.write("one", ["a.txt"]);
  await service.fault({ procedure: "threads/send", held: true });
  // Not awaited, because the request is held until the release below and the password has to
  // change in between.
  const sending = app.drain(true); // refused: its session has ended when the server gets to it
  await app.changePassword("correct horse", "battery staple");
  await service.release();
  await sending;
  expect(app.entries().map(({ state }) => state)).toEqual(["queued"]);

  const next = await launch();
  await next.prepare();
  expect(next.entries()).toHaveLength(1);
  await next.drain(true);
  expect(await next.received()).toEqual(["a.txt one"]);
});

test("each start asks about a message to a deleted bot until its person deletes it", async () => {
  const first = await launch();
  await service.fault({ procedure: "threads/send", status: 500 });
  await first.write("one", ["a.txt"]);
  await first.removeBot();
  for (const button of ["Not Now", "Delete"]) {
    const app = await launch();
    questions.answer = button;
    const stop = app.start();
    const question = "This chat was deleted.\n\none\na.txt";
    // Taking the questions out with splice leaves the list empty for the next round, so each start
    // has to ask anew.
    await vi.waitFor(() => expect(questions.asked.splice(0)).toEqual([question]));
    stop();
  }
  const last = await launch();
  await last.prepare();
  expect(last.entries()).toEqual([]);
  expect(diskFiles(service.folder).list("documents/outbox")).toHaveLength(2); // the lists
});

/** Files of an app that is ended in the middle of its nth write. */
function mortalFiles(lastWrite: number) {
  const files = diskFiles(service.folder);
  let writes = 0;
  const isRunning = () => writes < lastWrite;
  /** As much of the content as gets written. */
  function written(content: string) {
    // With lastWrite 2, the first write is whole, the second raises the count to 2 and keeps only
    // half its content, and the third throws.
    if (!isRunning()) throw new Error("The app was ended");
    writes += 1;
    return isRunning() ? content : content.slice(0, content.length / 2);
  }
  const mortal: Files = {
    ...files,
    writeText: (path, text) => files.writeText(path, written(text)),
    writeBase64: (path, base64) => files.writeBase64(path, written(base64)),
    remove(path) {
      // A removal counts as a write but can't be done by halves: even the last one gets a
      // non-empty string back and goes through.
      if (written("gone")) files.remove(path);
    },
  };
  return { files: mortal, isRunning };
}

test("an app that is ended in any write loses nothing and sends nothing twice", async () => {
  for (let lastWrite = 1, isFinished = false; !isFinished; lastWrite += 1) {
    const first = await launch();
    await service.fault({ procedure: "artifacts/create", status: 503 });
    await first.write(`${lastWrite} waits`, ["a.txt"]);

    const { files, isRunning } = mortalFiles(lastWrite);
    const ended = await launch(files, isRunning);
    let isWritten = false;
    // Not awaited, since it may hang on a request that never settles. Once the app has ended, a
    // write to its files throws, which is expected here.
    void ended
      .write(`${lastWrite} is written`, ["b.txt"])
      .catch(() => {})
      .finally(() => (isWritten = true));
    await vi.waitFor(() => expect(isWritten || !isRunning()).toBe(true));
    // Still running means that the whole send took fewer than lastWrite writes, so every point at
    // which it could be cut off has been tried.
    isFinished = isRunning();

    const next = await launch();
    await next.prepare();
    await next.drain(true);
    expect(next.entries()).toEqual([]);
    // The chat keeps the messages of earlier rounds. Their numbers are smaller, so none of them
    // contains this round's number followed by a space.
    const received = (await next.received()).filter((text) => text.includes(`${lastWrite} `));
    const both = [`${lastWrite} waits a.txt`, `${lastWrite} is written b.txt`];
    // The second one may have been ended before the outbox had it: then the composer still did.
    const possible = isFinished ? [both] : [both, both.slice(0, 1)];
    expect(possible).toContainEqual(received);
  }
}, 60_000);

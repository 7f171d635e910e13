/*
 * Starts real servers and talks to them over HTTP as a client would, through procedures, event
 * streams and sign-in routes. `open` gives most tests a server with one signed-up account, and the
 * server's close is registered at once so that a failed expectation still stops it. Tests about
 * restarts keep the database in a temporary folder, start a second server on that data and go on
 * with the first one's token, so sessions have to be stored as well. Message texts such as "ask",
 * "long", "silence" and "fail" steer how the bot's run goes.
 */
import { copyFileSync, mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, test } from "vitest";
import { startServer } from "./server.ts";
import { caller, open, signUp } from "./test-client.ts";

test("a message gets its reply, once for each nonce", async ({ onTestFinished }) => {
  const { server, call, follow } = await open();
  onTestFinished(server.close);
  const [bot] = await call("bots/list");
  // Taken before sending, so that the stream below holds only what this message sets off.
  const { cursor } = await call("threads/get", { botId: bot.id });
  const message = { botId: bot.id, text: "hi", clientNonce: "first" };

  const accepted = await call("threads/send", message);
  const events = await follow({ botId: bot.id, cursor }, "run.completed");
  // The same nonce returns the first result, `seq` included. The count of 4 further down shows
  // that nothing was added: 2 messages from before, the user's one and the reply.
  expect(await call("threads/send", message)).toEqual(accepted);

  const created = events.filter(({ type }) => type === "thread.message.created");
  expect(created.map(({ payload }) => payload["role"])).toEqual(["user", "bot"]);
  expect(created[0]?.seq).toBe(accepted.seq);
  const snapshot = await call("threads/get", { botId: bot.id });
  // The end of the run is the last event in the log, so the snapshot's cursor must equal its
  // number. A completed run is no longer reported, which leaves `run` null.
  expect(snapshot).toMatchObject({ cursor: events.at(-1)?.seq, run: null });
  expect(snapshot.messages).toHaveLength(4);
});

test("a question waits for its answer", async ({ onTestFinished }) => {
  const { server, call, follow } = await open();
  onTestFinished(server.close);
  const botId = (await call("bots/list"))[0].id;
  await call("threads/send", { botId, text: "ask" });
  // Cursor -1 reads the log from its beginning, so it doesn't matter whether the question came
  // before this stream was opened.
  await follow({ botId, cursor: -1 }, "run.waiting_input");
  const { messages, run } = await call("threads/get", { botId });
  expect(run.status).toBe("waiting_input");
  // The question is the newest message, and answering needs its id together with that of the
  // waiting run.
  const messageId = messages.at(-1).id;
  await call("threads/answer", { botId, runId: run.id, messageId, answer: "Oslo" });
  await follow({ botId, cursor: -1 }, "run.completed");
  const after = await call("threads/get", { botId });
  // Answering changes the question's own block instead of adding a message, so the question now
  // stands right before the bot's last reply.
  expect(after.messages.at(-2).blocks[0]).toMatchObject({ status: "answered", answer: "Oslo" });
  expect(after.messages.at(-1).blocks[0].text).toContain("Oslo it is");
});

test("a new bot greets before it asks what to start with", async ({ onTestFinished }) => {
  const { server, call } = await open({ pace: 0.05 });
  onTestFinished(server.close);
  const { id: botId } = await call("bots/create", { name: "New Bot" });
  await call("onboarding/start", { botId });
  await call("onboarding/promptFocus", { botId });
  const { messages } = await call("threads/get", { botId });
  // An array given to toMatchObject has to match in length too: these two are the only messages,
  // in this order.
  expect(messages).toMatchObject([
    { blocks: [{ text: expect.stringMatching(/^Hi!/) }] },
    { blocks: [{ text: expect.stringMatching(/^What are you working on/) }] },
  ]);
});

test("a server that was killed in the middle of a reply has lost nothing", async ({
  onTestFinished,
}) => {
  const folder = mkdtempSync(join(tmpdir(), "server-"));
  // Vitest runs these hooks last registered first, so the second server closes its file before the
  // folder is removed.
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const file = join(folder, "data.sqlite");
  const killed = await open({ file, pace: 1 });
  const [{ id: botId, threadId }] = await killed.call("bots/list");
  await killed.call("threads/send", { botId, text: "long" });
  // Returns at the first sign of progress, while most of the long reply is still to come.
  const seen = await killed.follow({ botId, cursor: -1 }, "thread.progress");

  // The first one never gets to tidy up: it still runs while the next opens the same file.
  copyFileSync(file, `${file}.copy`);
  // SQLite's latest commits may be only in the write-ahead log, so a copy of the main file alone
  // could lack the newest events.
  copyFileSync(`${file}-wal`, `${file}.copy-wal`);
  const next = await startServer({ file: `${file}.copy` });
  await killed.server.close();
  onTestFinished(next.close);
  const { call, follow } = caller(next.url, killed.token);
  // The client goes on from the last event it saw, though the first server may have written more
  // before the copy was made.
  const cursor = seen.at(-1)!.seq;
  const missed = await follow({ botId, cursor }, "run.failed");
  // The next number has to follow directly, with no gap and no event sent twice.
  expect(missed[0]?.seq).toBe(cursor + 1);
  const snapshot = await call("threads/get", { botId });
  expect(snapshot).toMatchObject({ threadId, run: { status: "failed" }, activeRuns: [] });
  // The last message is the one the user sent. The unfinished reply existed only as events of a
  // run, and those are shown as a message only while the run is active.
  expect(snapshot.messages.at(-1).blocks).toEqual([{ kind: "text", text: "long" }]);
});

test("nobody reads without a session or in another's space", async ({ onTestFinished }) => {
  const { server, call } = await open();
  onTestFinished(server.close);
  // Uses `post` because `call` returns only the body, and the status is what counts here.
  expect((await caller(server.url, "stolen").post("spaces/list", {})).status).toBe(401);
  const { spaces } = await call("spaces/list");
  const own = spaces.find(({ isDefault }: { isDefault: boolean }) => isDefault);
  const token = await signUp(server.url, "bob@example.com");
  // Bob's token is valid, but the header names Ada's space.
  const other = caller(server.url, token, { "x-tovela-space-id": own.id });
  expect((await other.post("spaces/list", {})).status).toBe(401);
  expect((await other.post("boards/list", {})).status).toBe(401);
  // Without the header the same token is let through and gets a 404, so the 401s above come from
  // the space and not from the session.
  expect((await caller(server.url, token).post("boards/list", {})).status).toBe(404);
});

// Each row is an endpoint with the body it needs, and the current password is the one `signUp`
// sets. test.for hands over a row as one argument, which leaves the second one for the test
// context.
test.for([
  ["sign-out", {}],
  ["change-password", { currentPassword: "correct horse", newPassword: "battery staple" }],
  ["delete-user", { password: "correct horse" }],
] as const)(
  "after %s nobody reads on in a stream that was open",
  async ([endpoint, body], { onTestFinished }) => {
    const { server, token, call, post } = await open();
    onTestFinished(server.close);
    const [{ id: botId }] = await call("bots/list");
    // The reply is here as soon as its headers are, while the body stays open for further events.
    const stream = await post("threads/subscribe", { botId, cursor: -1 });
    const headers = { authorization: `Bearer ${token}` };
    const init = { method: "POST", headers, body: JSON.stringify(body) };
    expect(await fetch(`${server.url}/api/auth/${endpoint}`, init)).toMatchObject({ ok: true });
    // If the stream stayed open, this would wait until the test runs out of time.
    expect(await stream.text()).toContain("thread.message.created"); // comes only with its end
  },
);

test("a field that is sent as undefined is one that isn't there", async ({ onTestFinished }) => {
  const { server, token, call } = await open();
  onTestFinished(server.close);
  const [{ id: botId, color }] = await call("bots/list");
  const headers = { "content-type": "application/json", authorization: `Bearer ${token}` };
  const write = async (procedure: string, json: object) => {
    // JSON has no undefined, so the field travels as null and `meta` marks its path as undefined.
    // A server that ignored `meta` would see a null color.
    const body = JSON.stringify({ json: { ...json, color: null }, meta: [[3, "color"]] });
    return (
      await fetch(`${server.url}/rpc/${procedure}`, { method: "POST", headers, body })
    ).json();
  };
  // The title is written, while the color stays what it was in the list.
  expect(await write("bots/update", { botId, title: "Cook" })).toMatchObject({ json: { color } });
  expect(await write("bots/create", { name: "New" })).toMatchObject({ json: { name: "New" } });
  // The four bots of a new account and the one created above.
  expect(await call("bots/list")).toHaveLength(5);
});

test("a chat that is marked as unread is unread again", async ({ onTestFinished }) => {
  const { server, call } = await open();
  onTestFinished(server.close);
  const isUnread = async () => (await call("bots/list"))[0].unread;
  const [{ id: botId }] = await call("bots/list");
  // Gives a definite start, whatever state a new account's chat is in.
  await call("threads/markRead", { botId });
  expect(await isUnread()).toBe(false);
  await call("threads/markUnread", { botId });
  expect(await isUnread()).toBe(true);
});

test("runs keep their order over a restart", async ({ onTestFinished }) => {
  const folder = mkdtempSync(join(tmpdir(), "server-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const file = join(folder, "data.sqlite");
  const first = await open({ file });
  const [{ id: botId }] = await first.call("bots/list");
  const runIds: string[] = [];
  // The failing run comes last because a snapshot shows a finished run only if it failed, and the
  // check after the restart reads it there.
  for (const text of [...Array<string>(9).fill("silence"), "fail"]) {
    const { runId, seq } = await first.call("threads/send", { botId, text });
    // Each run ends before the next begins. Following from this message's own number keeps the end
    // of an earlier run from being taken for this one's.
    await first.follow({ botId, cursor: seq }, text === "fail" ? "run.failed" : "run.completed");
    // Newest first, the order in which the list of runs is expected.
    runIds.unshift(runId);
  }
  await first.server.close();

  const next = await startServer({ file });
  onTestFinished(next.close);
  const { call } = caller(next.url, first.token);
  expect((await call("threads/get", { botId })).run).toMatchObject({ id: runIds[0] });
  const { runs } = await call("runs/list", { filter: "recent" });
  const own = runs.filter((run: { botId: string }) => run.botId === botId);
  expect(own).toMatchObject(runIds.map((runId) => ({ runId })));
});

test("chats keep their places over a restart", async ({ onTestFinished }) => {
  const folder = mkdtempSync(join(tmpdir(), "server-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const file = join(folder, "data.sqlite");
  const first = await open({ file });
  const [{ id: botId }] = await first.call("bots/list");
  for (const name of "ABCDEF") await first.call("bots/create", { name });
  await first.call("bots/restore", { botId }); // saves the first one again
  // Whatever order the list has now is the one the next server must show, with the bot that was
  // saved again still in its place.
  const before: { name: string }[] = await first.call("bots/list");
  await first.server.close();

  const next = await startServer({ file });
  onTestFinished(next.close);
  const after = await caller(next.url, first.token).call("bots/list");
  expect(after).toMatchObject(before.map(({ name }) => ({ name })));
  expect(after).toHaveLength(10);
});

test("everyone answers @everyone, and a reaction counts once", async ({ onTestFinished }) => {
  const { server, call } = await open();
  onTestFinished(server.close);
  const [{ id: groupId }] = await call("groups/list");
  const messages = async () => (await call("threads/get", { groupId })).messages;
  const [{ id: messageId }] = await messages();
  // Two nonces make two separate requests, so the second is not dropped as a repetition of the
  // first.
  for (const clientNonce of ["one", "two"]) {
    await call("threads/react", { groupId, messageId, reaction: "👍", clientNonce });
  }
  expect(await messages()).toHaveLength(2);

  await call("threads/send", { groupId, text: "hello @everyone" });
  // The bots answer in their own time, hence the polling: 2 messages from before, the user's one
  // and 3 answers make 6.
  await expect.poll(messages).toHaveLength(6);
  // Skips the two earlier messages and the user's. Three different ids among the rest mean that no
  // bot answered twice.
  const answers: { botId: string }[] = (await messages()).slice(3);
  expect(new Set(answers.map(({ botId }) => botId)).size).toBe(3);
});

test("scripts come compressed to whoever can read that", async ({ onTestFinished }) => {
  const { server } = await open();
  onTestFinished(server.close);
  const ask = (encodings: string) =>
    fetch(`${server.url}/api/v1/assets/mermaid.js`, { headers: { "accept-encoding": encodings } });
  // "identity" is spelled out because fetch would otherwise ask for compression by itself.
  const replies = await Promise.all(["identity", "gzip, deflate"].map(ask));
  expect(replies.map(({ headers }) => headers.get("content-encoding"))).toEqual([null, "gzip"]);
  const [plain, compressed] = await Promise.all(replies.map((reply) => reply.text()));
  // fetch has already unpacked the second body, so both texts can be compared directly.
  expect(compressed).toBe(plain);
});

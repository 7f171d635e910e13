/*
 * Tests the scripted bot through the server's own calls: send a word, follow the events until a
 * given one, then read the thread back. Each test opens its own chat with openChat, whose helpers
 * share the bot's id and the event cursor from before the first message. Tables supply the words
 * with what they should bring. The help text is compared with two of these tables, so a new word
 * needs a row at the matching place.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import type { ProductEventType } from "#contract/messages/events.ts";
import { ThreadSnapshotSchema } from "#contract/messages/message.ts";
import type { ServerOptions } from "../server.ts";
import { open } from "../test-client.ts";

async function openChat(options?: ServerOptions) {
  const { server, call, post, follow } = await open(options);
  onTestFinished(server.close);
  const botId: string = (await call("bots/list"))[0].id;
  // Taken before the first message, so that follow() also sees events that came while the send
  // call was still under way. Each send() follows from this same point, which is why a test with
  // several messages waits for a different event type each time.
  const start: number = (await call("threads/get", { botId })).cursor;

  /** The thread, with the blocks that came after the user's message. */
  async function read() {
    const thread = ThreadSnapshotSchema.parse(await call("threads/get", { botId }));
    // The user's message takes the number after the cursor. With a start of 5 it is 6, and the
    // replies begin at 7.
    const replies = thread.messages.filter(({ seq }) => seq > start + 1);
    return { ...thread, blocks: replies.flatMap(({ blocks }) => blocks) };
  }

  async function send(text: string, until: ProductEventType = "run.completed") {
    await call("threads/send", { botId, text });
    await follow({ botId, cursor: start }, until);
    return read();
  }

  async function answer(word: string, reply: object) {
    // The cursor read here lies after the question, so the wait below ends with the completion
    // that follows the answer.
    const { run, messages, cursor } = await send(word, "run.waiting_input");
    // A run posts its question and then waits, so the question is the last message at this point.
    await call("threads/answer", {
      botId,
      runId: run?.id,
      messageId: messages.at(-1)?.id,
      ...reply,
    });
    await follow({ botId, cursor }, "run.completed");
    return read();
  }

  return { botId, call, post, read, send, answer };
}

/**
 * Matches a text block by a fragment, so the words around it can change without breaking a row.
 */
const text = (part = "") => ({ kind: "text", text: expect.stringContaining(part) });
/**
 * `more` comes last, so a row can add fields or override the ones given here.
 */
const secret = (more: object) => ({ kind: "ask", input: "secret", status: "pending", ...more });
const asks = "run.waiting_input";

/**
 * toMatchObject compares the length of arrays but only the listed fields of objects. A row
 * therefore has to name every block of the reply, but just the telling fields of each. The third
 * entry is the event to wait for, where it isn't run.completed. "background" needs one because the
 * run that dispatches the task completes while the task is still going.
 */
const replies: [word: string, blocks: object[], until?: ProductEventType][] = [
  ["markdown", [text("# A short tour")]],
  ["code", [text("```ts")]],
  ["table", [text("| City |")]],
  ["long", [text("Part 24")]],
  ["search", [text("three sources")]],
  ["diagram", [text("```mermaid")]],
  ["remote", [text("![")]],
  ["image", [text(), { kind: "image" }]],
  ["audio", [text(), { kind: "file", mimeType: "audio/wav" }]],
  ["document", [text(), { kind: "file", mimeType: "text/markdown" }]],
  ["file", [text(), { kind: "file", mimeType: "text/csv" }]],
  ["ask", [{ kind: "ask", input: "text" }], asks],
  ["approve", [{ approval: { kind: "tool" } }], asks],
  ["tidy", [{ approval: { target: "notes" } }], asks],
  ["choice", [{ kind: "choice" }]],
  ["computer", [{ kind: "computer", state: "Needs you" }], "computer.takeover.requested"],
  ["secret", [secret({ purpose: "otp" })], asks],
  ["password", [secret({ purpose: "password" })], asks],
  ["key", [secret({ purpose: "api_key" })], asks],
  ["login", [secret({ credential: { auth: { type: "login" } } })], asks],
  ["space", [{ approval: { kind: "create_space" } }], asks],
  ["instructions", [{ status: "pending", instructionUpdate: { before: "" } }], asks],
  ["undo", [{ instructionUpdate: { undoVersionId: expect.any(String) } }]],
  ["routine", [text("every Monday")]],
  ["connect", [{ kind: "app_connect" }]],
  ["mcp", [{ kind: "mcp_approval", needsOAuth: false }]],
  ["oauth", [{ kind: "mcp_approval", needsOAuth: true }]],
  ["subagent", [{ kind: "subagent", status: "completed" }, text()]],
  [
    "background",
    [text(), { kind: "background_task", status: "completed" }, text()],
    "thread.message.updated",
  ],
  ["cloud", [{ kind: "cloud_agent", status: "finished" }, text()]],
  ["child", [{ kind: "child_bot", status: "created" }, text()]],
  ["handoff", [{ kind: "handoff" }]],
  ["peer", [{ kind: "bot_message_sent" }, { kind: "bot_message_received" }, text()]],
  // The newest page is full before it reaches the first offer.
  ["haggle", [...Array.from({ length: 29 }, () => ({ intent: expect.any(String) })), text("40")]],
  ["channel", [{ kind: "channel_message" }, text()]],
  ["fail", [], "run.failed"],
  ["retired", [], "run.failed"],
  ["silence", []],
];

test.for(replies)("%s brings its reply, and Stop leaves no run", async ([word, blocks, until]) => {
  const { botId, call, read, send } = await openChat();
  // The word stands inside a sentence, which also checks that it is found there and not only when
  // it is the whole message.
  const thread = await send(`${word}, please`, until);
  expect(thread.blocks).toMatchObject(blocks);

  // Catches botId, fromBotId and toBotId with the id in the first group, so that a card can't name
  // a bot that the list doesn't have.
  const named = JSON.stringify(thread.blocks).matchAll(/"(?:b|fromB|toB)otId":"(.+?)"/g);
  const bots: { id: string }[] = await call("bots/list");
  for (const [, id] of named) expect(bots.map((bot) => bot.id)).toContain(id);

  // Rows that wait for the user still have an open run here. For the finished ones, Stop has to do
  // no harm.
  await call("threads/stop", { botId });
  expect((await read()).activeRuns).toEqual([]);
});

const refusals: [word: string, status: number, error: object][] = [
  ["refuse", 400, { code: "BAD_REQUEST" }],
  ["nomodel", 400, { message: "Connect a model to start a run." }],
  ["noimages", 409, { data: { reason: "model_image_input_unsupported" } }],
];

test.for(refusals)(
  "%s is turned down with %i and leaves no trace",
  async ([word, status, error]) => {
    const { botId, post, read } = await openChat();
    const before = await read();
    // `post` gives the raw reply with its status. "confirm" matters only to "noimages", which
    // would let the message pass with "file".
    const reply = await post("threads/send", { botId, text: word, imageHandling: "confirm" });
    expect([reply.status, await reply.json()]).toMatchObject([status, { json: error }]);
    // Compares the whole thread with its cursor, so a stored message or a moved cursor would fail
    // the test.
    expect(await read()).toEqual(before);
  },
);

test("what a later message came to shows above a question that still waits", async () => {
  const { send } = await openChat();
  await send("ask", "run.waiting_input");
  // The failed run is the one shown, although the question of the earlier run is still open.
  const { run, activeRuns } = await send("fail", "run.failed");
  expect([run?.status, activeRuns?.map(({ status }) => status)]).toEqual([
    "failed",
    ["waiting_input"],
  ]);
  // Once a later run has completed, the waiting one is shown again.
  expect((await send("hi")).run?.status).toBe("waiting_input");
});

test("the help names the words that are tested here", async () => {
  const { blocks } = await (await openChat()).send("help");
  // Picks the word out of each help line, so "- **table**: a wide table" gives "table".
  const named = [...JSON.stringify(blocks).matchAll(/- \*\*(\w+)\*\*/g)].map(([, word]) => word);
  // The order counts too: the tables have to follow the headings and their lists as the help does.
  expect(named).toEqual([...replies, ...refusals].map(([word]) => word));
});

test("a refused image passes as a file, with the same nonce", async () => {
  const { botId, call, post, read } = await openChat();
  const image = { name: "a.png", mimeType: "image/png", contentBase64: "AAAA" };
  const { id } = await call("artifacts/create", { botId, ...image });
  const message = { botId, text: "noimages", artifactIds: [id], clientNonce: "1" };
  // The message has no imageHandling yet, so it is refused. The next call repeats its clientNonce,
  // so a refusal must not use the nonce up.
  expect((await post("threads/send", message)).status).toBe(409);
  const { seq } = await call("threads/send", { ...message, imageHandling: "file" });
  // `blocks` from read() covers only the replies, so the user's own message is looked up by its
  // seq.
  const sent = (await read()).messages.find((each) => each.seq === seq);
  expect(sent?.blocks[0]).toMatchObject({ kind: "file", artifactId: id });
});

test.for([
  ["image", "\x89PNG"],
  ["audio", "RIFF"],
  ["document", "# Packing"],
  ["file", "Day,"],
] as const)("the %s can be fetched", async ([word, beginning]) => {
  const { botId, call, send } = await openChat();
  const block = (await send(word)).blocks.find((each) => "artifactId" in each);
  const file = await call("artifacts/get", { botId, artifactId: block?.artifactId });
  // atob gives one character for each byte, so the beginning of a binary file can be compared like
  // text.
  expect(atob(file.contentBase64).slice(0, beginning.length)).toBe(beginning);
});

test.for([
  ["computer", "computer.takeover.requested", { kind: "computer", state: "Skipped" }],
  ["subagent", "thread.subagent", { kind: "subagent", status: "failed" }],
  ["background", "run.completed", { kind: "background_task", status: "cancelled" }],
] as const)("Stop ends the card of %s", async ([word, until, card]) => {
  const { botId, call, read, send } = await openChat({ pace: 0.5 });
  // Checks the premise: one run must still be going, or Stop would have no card to end.
  expect((await send(word, until)).activeRuns).toHaveLength(1);
  await call("threads/stop", { botId });
  expect((await read()).blocks.at(-1)).toMatchObject(card);
});

test.for([
  ["space", "allow", "spaces/list", "Garden", true],
  ["space", "deny", "spaces/list", "Garden", false],
  ["instructions", "allow", "bots/list", "Keep replies short.", true],
  ["instructions", "deny", "bots/list", "Keep replies short.", false],
  ["instructions", '{"instructions":"Rhyme."}', "bots/list", "Rhyme.", true],
] as const)("%s answered with %s", async ([word, reply, list, change, isMade]) => {
  const { answer, call } = await openChat();
  await answer(word, { answer: reply });
  // The quotes make the search match a whole JSON string, so "Garden" wouldn't be found in "Garden
  // tools".
  expect(JSON.stringify(await call(list)).includes(`"${change}"`)).toBe(isMade);
});

test.for([
  ["secret", { answer: "hunter2" }, "I'm in"],
  [
    "login",
    { answer: "", fields: [{ label: "Password", value: "hunter2", hidden: true }] },
    "I'm in",
  ],
  ["key", { answer: "", dismiss: true }, "do without"],
] as const)("the answer to %s is stored nowhere", async ([word, reply, thanks]) => {
  // The data goes into a real folder so that the test can read the raw files afterwards.
  const folder = mkdtempSync(join(tmpdir(), "secret-"));
  // Vitest calls these hooks in reverse order, so the server that openChat starts below is closed
  // before its folder is removed.
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const { answer } = await openChat({ file: join(folder, "data.sqlite") });
  expect((await answer(word, reply)).blocks).toMatchObject([{ status: "answered" }, text(thanks)]);

  // Reads each file in the folder, including any that the database puts beside its own. latin1
  // maps every byte to one character, so binary content can be searched too.
  const stored = readdirSync(folder)
    .map((name) => readFileSync(join(folder, name), "latin1"))
    .join();
  // Proves that text from the chat can be found in the raw files. Without this, the absence of the
  // secret would say nothing.
  expect(stored).toContain(thanks);
  expect(stored).not.toContain("hunter2");
});

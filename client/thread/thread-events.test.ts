/*
 * Checks how a loaded thread changes with the events that come in, whether a refetched thread may
 * replace the one on screen, and how messages read as text. Threads and events come from small
 * builders with fixed defaults, so a test names only what matters to it. Many checks use `toBe` on
 * purpose: an unchanged thread, list or message must remain the same object, not just an equal
 * one.
 */
import { describe, expect, test } from "vitest";
import type { ProductEventType } from "#contract/messages/events.ts";
import type { LoadedRun, LoadedThread, ThreadEvent } from "#shared/thread/loaded-thread.ts";
import { blockText, copyableMobileMessageText } from "./message-text.ts";
import { applyMobileThreadEvent } from "./thread-events.ts";
import { mobileThreadRefreshResult } from "./thread-refresh.ts";

const run = (id: string, status: LoadedRun["status"] = "running"): LoadedRun => ({ id, status });
const message = (seq: number) => ({
  id: `m${seq}`,
  seq,
  role: "bot" as const,
  blocks: [],
  createdAt: "then",
});

/**
 * Ends at cursor 10, with messages 5 and 6 loaded and older ones from 4 on still to fetch.
 */
const thread = (fields: Partial<LoadedThread> = {}): LoadedThread => ({
  threadId: "t",
  botId: "bot",
  cursor: 10,
  olderCursor: 4,
  messages: [message(5), message(6)],
  run: null,
  ...fields,
});
/**
 * With a `groupId`, where several bots can run at once, the rules for the current run differ.
 */
const group = (fields: Partial<LoadedThread>) => thread({ groupId: "group", ...fields });

/**
 * Its seq is 11, one past the cursor of the default thread, so it counts as new.
 */
const event = (
  type: ProductEventType,
  runId?: string,
  payload: ThreadEvent["payload"] = {},
): ThreadEvent => ({ id: "event", type, runId, payload, seq: 11, botId: "bot" });

describe("runs", () => {
  // Each row holds a name, the thread before, the event and the fields expected after it. The
  // current run and the list of active ones are checked apart: in a group, a failed run "a" stays
  // current while "b" starts and only joins the active ones. A run that fails with an error
  // becomes current with the message trimmed, " No credit " to "No credit"; if it fails without
  // one, the next active run moves up.
  test.each<[string, LoadedThread, ThreadEvent, Partial<LoadedThread>]>([
    [
      "a started run takes the place of finished ones",
      thread({ run: run("a", "failed"), activeRuns: [run("a", "failed"), run("b")] }),
      event("run.started", "c", { title: "Look", executionKind: "task" }),
      { run: expect.objectContaining({ id: "c", title: "Look", executionKind: "task" }) },
    ],
    [
      "in a group a failure stays while others start",
      group({ run: run("a", "failed") }),
      event("run.started", "b"),
      { run: run("a", "failed"), activeRuns: [expect.objectContaining({ id: "b" })] },
    ],
    [
      "until the failed run itself starts over",
      group({ run: { ...run("a", "failed"), error: "No" } }),
      event("run.started", "a"),
      { run: expect.objectContaining({ id: "a", status: "running", error: null }) },
    ],
    [
      "a run that ends with an error becomes the current one",
      group({ run: run("a"), activeRuns: [run("a"), run("b")] }),
      event("run.failed", "b", { error: " No credit " }),
      { run: { ...run("b", "failed"), error: "No credit" }, activeRuns: [run("a")] },
    ],
    [
      "without an error the next active one follows",
      group({ run: run("a"), activeRuns: [run("a"), run("b")] }),
      event("run.failed", "a"),
      { run: run("b"), activeRuns: [run("b")] },
    ],
    [
      "an event without a run ends none",
      group({ run: null, activeRuns: [run("a")] }),
      event("run.completed"),
      { run: null, activeRuns: [run("a")] },
    ],
    [
      "an unknown run that waits becomes current",
      group({ run: run("a") }),
      event("run.waiting_input", "b", { userId: "ann" }),
      { run: expect.objectContaining({ id: "b", status: "waiting_input", userId: "ann" }) },
    ],
    [
      "unless another one waits already",
      group({ run: run("a", "waiting_takeover") }),
      event("run.waiting_input", "b"),
      { run: run("a", "waiting_takeover") },
    ],
    [
      "a released computer lets its run and its bot go on",
      group({
        run: run("a", "waiting_takeover"),
        members: [{ botId: "bot", name: "", color: "", status: "waiting_takeover" }],
      }),
      event("computer.takeover.released", "a"),
      { run: run("a", "queued"), members: [expect.objectContaining({ status: "queued" })] },
    ],
  ])("%s", (_name, before, happened, expected) => {
    // Compares only the fields that a row names, and the cursor, which moves to 11 even where the
    // run stays as it was.
    expect(applyMobileThreadEvent(before, happened)).toMatchObject({ ...expected, cursor: 11 });
  });

  test("in the background move only the cursor", () => {
    const before = thread({ run: run("a") });
    // The trigger is what makes this run a background one; the thread's own run "a" stays current.
    const started = event("run.started", "b", { trigger: "tickets" });
    const after = applyMobileThreadEvent(before, started);
    expect(after).toEqual({ ...before, cursor: 11 });
    // The cursor is at 11 already, so the same event a second time gives back the same object.
    expect(applyMobileThreadEvent(after, started)).toBe(after);
  });
});

/**
 * Applies one update to the default thread and returns only the messages.
 */
const update = (payload: ThreadEvent["payload"]) =>
  applyMobileThreadEvent(thread(), event("thread.message.updated", undefined, payload)).messages;

describe("messages", () => {
  test("an update stays in its place and keeps what it doesn't carry", () => {
    const messages = update({ messageId: "m5", role: "user", replyQuote: "Hi" });
    // `seq` and `createdAt` weren't in the payload and keep their old values.
    expect(messages[0]).toMatchObject({
      seq: 5,
      role: "user",
      createdAt: "then",
      replyQuote: "Hi",
    });
    expect(messages[1]).toEqual(message(6));
  });

  test("an update of a message above the loaded ones doesn't bring it to the end", () => {
    const before = thread();
    // Seq 2 lies before the oldest loaded message, 5. Added at the end, it would stand out of
    // order; it can still come with the older page.
    const above = event("thread.message.updated", undefined, { messageId: "m2", seq: 2 });
    const after = applyMobileThreadEvent(before, above);
    expect(after.messages).toBe(before.messages);
    expect(after.cursor).toBe(11);
    // Seq 7 is past the last loaded message, 6, so here an unknown message is appended and makes
    // three.
    expect(update({ messageId: "m7", seq: 7 })).toHaveLength(3);
  });

  test("nor does one of a message in the gap below a window of older ones", () => {
    // Messages 3 to 8 aren't loaded, so an update of 5 says nothing about its neighbours and is
    // left out.
    const before = thread({ messages: [message(2), message(9)] });
    const between = event("thread.message.updated", undefined, { messageId: "m5", seq: 5 });
    expect(applyMobileThreadEvent(before, between).messages).toBe(before.messages);
  });

  test("a late subagent event doesn't revive what is over", () => {
    const payload = { agentId: "x", name: "Scout" };
    const running = applyMobileThreadEvent(thread(), event("thread.subagent", "a", payload));
    // While it runs, the subagent has a message of its own, whose id is made from the agent's.
    expect(running.messages.at(-1)).toMatchObject({ id: "subagent:x", runId: "a" });
    // Matched to the running one by `agentId`; the name is empty here and plays no part.
    const agent = { kind: "subagent", agentId: "x", name: "", task: "", status: "completed" };
    const reply = event("thread.message.created", "a", { messageId: "m7", blocks: [agent] });
    const over = applyMobileThreadEvent(running, reply);
    // The reply now carries the finished subagent, so the separate message is gone.
    expect(over.messages.map(({ id }) => id)).toEqual(["m5", "m6", "m7"]);
    const late = applyMobileThreadEvent(over, event("thread.subagent", "a", payload));
    // The agent is already completed in m7, so the late event must not add a running one again.
    expect(late.messages).toBe(over.messages);
  });

  test("are gone after the thread was cleared", () => {
    const before = thread({ run: run("a"), activeRuns: [run("a")] });
    // `olderCursor` becomes null as well, or the screen could still page back into what was
    // cleared.
    expect(applyMobileThreadEvent(before, event("thread.cleared"))).toMatchObject({
      messages: [],
      run: null,
      activeRuns: [],
      olderCursor: null,
    });
  });
});

test("what doesn't concern a thread leaves it as it is", () => {
  const before = thread();
  for (const type of ["heartbeat", "bot.updated", "thread.meta"] as const) {
    // The same object, so not even the cursor moves, although the event has seq 11.
    expect(applyMobileThreadEvent(before, event(type))).toBe(before);
  }
  expect(applyMobileThreadEvent(undefined, event("thread.cleared"))).toBeUndefined();
});

test("an event keeps every other message the same", () => {
  const before = thread();
  const piece = event("thread.progress", "a", { delta: "Hello" });
  // Applied twice with the same seq, the piece is added twice: progress isn't held back by the
  // cursor as the repeated start of a run is above.
  const after = applyMobileThreadEvent(applyMobileThreadEvent(before, piece), piece);
  // Compared by identity, so that views of the other messages needn't draw again.
  expect(after.messages.slice(0, 2).every((item, at) => item === before.messages[at])).toBe(true);
  expect(after.messages[2]).toMatchObject({ blocks: [{ text: "HelloHello" }] });
});

// Each row gives the fields of the fetched thread, the changes to the request's circumstances and
// whether it is taken. The one on screen is at cursor 10, so 12 is later and 9 earlier; cursors
// are compared only within one thread, so 9 of thread "u" is taken.
test.each([
  ["a later state", { cursor: 12 }, {}, true],
  ["an earlier one", { cursor: 9 }, {}, false],
  ["an earlier one of another thread", { cursor: 9, threadId: "u" }, {}, true],
  ["one that a later refresh overtook", { cursor: 12 }, { currentGeneration: 2 }, false],
  ["one of a history that started over", { cursor: 12 }, { currentEpoch: 2 }, false],
  ["one of a chat that was left", { cursor: 12 }, { activeBotId: "other" }, false],
])("the screen takes %s: %o %o %s", (_name, fields, changes, commit) => {
  const [fetched, onScreen] = [thread(fields), thread()];
  const counts = { requestGeneration: 1, currentGeneration: 1, requestEpoch: 1, currentEpoch: 1 };
  const chat = { targetBotId: "bot", activeBotId: "bot" };
  // `changes` is spread last, so that a row can override a counter or the active bot.
  const result = mobileThreadRefreshResult({ fetched, onScreen, ...counts, ...chat, ...changes });
  expect(result).toEqual({ commit, snapshot: commit ? fetched : onScreen });
});

test("a message reads as plain text", () => {
  const image = { kind: "image", artifactId: "a", mimeType: "", name: "cat.png" } as const;
  const steps = {
    kind: "steps",
    steps: [
      { label: "Search", count: 3 },
      { label: "Read", count: 1 },
    ],
  } as const;
  // The computer block has an empty text and the connect block neither text nor state, so neither
  // adds a line.
  const blocks = [
    { kind: "text" as const, text: " Look " },
    image,
    { ...steps, steps: [...steps.steps] },
    { kind: "file" as const, artifactId: "b", mimeType: "", name: "", size: 12 },
    { kind: "computer" as const, state: "Done", text: "" },
    { kind: "connect" as const, name: "x", initial: "x", color: "", status: "pending" as const },
  ];
  expect(blockText({ blocks })).toBe(
    " Look \n[image: cat.png]\nSearch ×3, Read\n[file: attachment (12 bytes)]",
  );
  // Of these blocks only the text one counts as written, and its outer spaces are trimmed.
  expect(copyableMobileMessageText({ blocks })).toBe("Look");
});

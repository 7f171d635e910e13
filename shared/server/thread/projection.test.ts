/*
 * Feeds short hand-made event lists to `projectMessages` and checks the messages that come out,
 * their order and their blocks. The cases cover how a final message replaces live progress, what a
 * run's status does to its subagents, what clearing removes and how malformed blocks pass through.
 * The last test runs the two tool note functions one after the other.
 */
import { expect, test } from "vitest";
import type { ProductEventType } from "#contract/messages/events.ts";
import { projectMessages } from "./projection.ts";
import { noteLastToolStep, withoutLastToolStepNotes } from "./tool-notes.ts";

/**
 * Each event gets its list index as `seq`, as the number in its id and as milliseconds since the
 * epoch. The run id defaults to "a", while an empty string stands for an event of no run.
 */
const events = (...list: [ProductEventType, payload?: object, runId?: string][]) =>
  list.map(([type, payload, runId = "a"], seq) => ({
    id: `e${seq}`,
    spaceId: "s",
    threadId: "t",
    botId: "b",
    createdAt: new Date(seq),
    seq,
    type,
    payload,
    runId: runId || undefined,
  }));

const scout = { agentId: "x", name: "Scout", task: "look" };
const reply = { messageId: "m", blocks: [{ kind: "subagent", ...scout, status: "completed" }] };

test("only the final message of a run is left of it", () => {
  const messages = projectMessages(
    events(
      ["thread.progress", { delta: "Hel" }],
      ["thread.subagent", scout],
      ["agent.tool.called", { name: "shell" }],
      ["thread.message.created", { ...reply, replyToMessageId: "q", callId: "call" }],
      ["thread.subagent", scout],
    ),
  );
  // The match also fixes the array's length, so the subagent event after the message must add
  // nothing. Index 3 of the list gives both `seq` and the 3 ms in `createdAt`.
  expect(messages).toMatchObject([
    { id: "m", seq: 3, role: "bot", createdAt: "1970-01-01T00:00:00.003Z", replyToMessageId: "q" },
  ]);
});

test("a run under way stands last, its subagents as long as it runs", () => {
  const under = events(
    ["agent.tool.called", { name: "shell" }],
    ["thread.subagent", scout],
    ["thread.message.created", { blocks: [], role: "user" }, ""],
  );
  const running = projectMessages(under, [{ id: "a", status: "running" }]);
  expect(running).toMatchObject([
    { id: "e2", role: "user" },
    { id: "subagent:x", blocks: [{ status: "running" }] },
    { id: "progress:a", blocks: [{ kind: "steps" }] },
  ]);
  // Only the status "running" keeps a subagent going, so a run that waits for input has its
  // subagent stopped.
  const waiting = projectMessages(under, [{ id: "a", status: "waiting_input" }]);
  expect(waiting[1]?.blocks).toMatchObject([{ status: "failed", result: "stopped" }]);
});

test("a cleared thread is empty, and a bot's message of no run ends all replies", () => {
  expect(projectMessages(events(["thread.message.created", reply], ["thread.cleared"]))).toEqual(
    [],
  );
  const messages = projectMessages(
    events(["thread.progress", { delta: "Hel" }], ["thread.message.created", reply, ""]),
  );
  expect(messages.map(({ id }) => id)).toEqual(["m"]);
});

test("a malformed block neither hides its message nor fells the thread", () => {
  const blocks = [{ kind: "text" }, null, { kind: "text", text: "Hello" }];
  const messages = projectMessages(
    events(
      ["thread.message.created", { messageId: "m", blocks }],
      ["thread.cloud_agent", { messageId: "m", agentId: "x" }],
    ),
  );
  expect(messages[0]?.blocks).toEqual(blocks);
});

test("notes go with the last call", () => {
  const step = { label: "Shell", count: 2 };
  const noted = noteLastToolStep([{ kind: "steps", steps: [step] }], "one");
  const again = noteLastToolStep(noted, "two");
  const single = { label: "Shell", count: 1 };
  // The first note splits the count of 2 into 1 and 1, and the second is joined to the first.
  expect(again).toEqual([{ kind: "steps", steps: [single, { ...single, note: "one\n\ntwo" }] }]);
  expect(withoutLastToolStepNotes(again, 1)).toEqual([{ kind: "steps", steps: [single, single] }]);
});

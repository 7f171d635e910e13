/*
 * Checks how announcements, results and active runs combine into task views, and when a thread is
 * named after its task. Small factories build the blocks, messages and runs.
 */
import { expect, test } from "vitest";
import type { BackgroundTaskStatus, MessageBlock } from "#contract/messages/blocks.ts";
import type { LoadedMessage, LoadedRun } from "#shared/thread/loaded-thread.ts";
import { backgroundTaskViews, workingTaskTitle } from "./background-tasks.ts";

const task = (runId: string, status: BackgroundTaskStatus): MessageBlock => ({
  kind: "background_task",
  runId,
  title: runId,
  status,
});

const result = (runId: string, id: string): LoadedMessage => ({
  id,
  runId,
  role: "bot",
  blocks: [{ kind: "text", text: "Done" }],
});

test("an active run tells a task's state, a finished task leads to its last result", () => {
  // Task "b" is announced twice and has three messages. The later state and the later result win,
  // while "progress:b" is passed over although it comes last.
  const messages: LoadedMessage[] = [
    { id: "start", role: "bot", blocks: [task("a", "queued"), task("b", "running")] },
    result("b", "first"),
    result("b", "second"),
    result("b", "progress:b"),
    { id: "end", role: "bot", blocks: [task("b", "completed"), task("c", "failed")] },
  ];
  const views = backgroundTaskViews(messages, [
    { id: "a", status: "waiting_input" },
    { id: "c", status: "failed" },
  ]);
  // "a" takes its state from the run, not from the queued announcement. "c" has finished but left
  // no message, so its view has no resultMessageId.
  expect(Object.fromEntries(views)).toEqual({
    a: { status: "waiting" },
    b: { status: "completed", resultMessageId: "second" },
    c: { status: "failed" },
  });
});

const run = (title: string | null): LoadedRun => ({
  id: "run",
  status: "running",
  executionKind: "task",
  title,
});

test("a thread that works on titled tasks alone names the last one", () => {
  expect(workingTaskTitle([run("One"), run("Two")])).toBe("Two");
  // One untitled run among the working ones is enough to give no name.
  expect(workingTaskTitle([run("One"), run(null)])).toBeUndefined();
  expect(workingTaskTitle([])).toBeUndefined();
});

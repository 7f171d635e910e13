/*
 * Works out how background tasks are shown: the title of a run, the title for a whole thread, and
 * a view of each announced task. For the views, one pass over the messages collects announced
 * states and results by run id, and a second step sets them against the active runs.
 */
import type { BackgroundTaskStatus } from "#contract/messages/blocks.ts";
import { isActive, isRunWorking } from "#shared/runs/run-status.ts";
import type { LoadedMessage, LoadedRun } from "#shared/thread/loaded-thread.ts";
import type { BackgroundTaskView } from "../types.ts";
import { hasVisibleMessagePresentation } from "./segments.ts";

export function backgroundTaskTitle(run: LoadedRun | null | undefined): string | undefined {
  // A missing run, another kind of run and a null or empty title all come out as undefined.
  return (run?.executionKind === "task" && run.title) || undefined;
}

/** What a thread is working on, when that is nothing but titled tasks. */
export function workingTaskTitle(runs: readonly LoadedRun[]): string | undefined {
  const titles = runs.filter(({ status }) => isRunWorking(status)).map(backgroundTaskTitle);
  // With no working run, every() holds for the empty list and at(-1) gives undefined.
  return titles.every(Boolean) ? titles.at(-1) : undefined;
}

const isLive = ({ id }: LoadedMessage) => id.startsWith("progress:");

const isFinished = (status: BackgroundTaskStatus) =>
  status === "completed" || status === "failed" || status === "cancelled";

/** By run id. An active run tells its state better than the message that announced it. */
export function backgroundTaskViews(
  messages: readonly LoadedMessage[],
  activeRuns: readonly LoadedRun[],
): Map<string, BackgroundTaskView> {
  // Messages are read in order, so a later announcement replaces an earlier one.
  const tasks = new Map<string, BackgroundTaskStatus>();
  const results = new Map<string, string>();
  for (const message of messages) {
    for (const block of message.blocks) {
      if (block.kind === "background_task") tasks.set(block.runId, block.status);
    }
    // Progress messages and those with nothing to show can't be a result to lead to.
    if (message.runId && !isLive(message) && hasVisibleMessagePresentation(message.blocks)) {
      results.set(message.runId, message.id);
    }
  }
  const views = new Map<string, BackgroundTaskView>();
  for (const [runId, announced] of tasks) {
    const run = activeRuns.find(({ id, status }) => id === runId && isActive(status));
    // An active run counts as "running" unless it waits for input, even if a message already
    // announced the task as completed; it then gets no result either.
    const status = run ? (run.status === "waiting_input" ? "waiting" : "running") : announced;
    const resultMessageId = isFinished(status) ? results.get(runId) : undefined;
    views.set(runId, resultMessageId ? { status, resultMessageId } : { status });
  }
  return views;
}

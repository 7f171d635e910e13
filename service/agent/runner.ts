import { randomUUID } from "node:crypto";
import { setTimeout } from "node:timers/promises";
import type { ComputerReleaseReason } from "#contract/computers/computer.ts";
import type { Run, RunTrigger } from "#contract/messages/runs.ts";
import type { Chats } from "../chats.ts";
import type { Store } from "../store.ts";
import type { RunRow, Thread, Threads } from "../threads.ts";
import { type FinalStatus, settleCards } from "./settle-cards.ts";
import type { Turn } from "./steps.ts";
import { turnFor } from "./turns.ts";
import { type Answer, createWork, type Work } from "./work.ts";
import { workplace } from "./workplace.ts";

export interface NewRun {
  thread: Thread;
  botId: string;
  userId: string;
  text: string;
  trigger?: RunTrigger;
  /** For a run that a message has to name before it starts. */
  id?: string;
  /** What the bot does, in place of what the text would make it do. */
  turn?: Turn;
}

type RunOrigin = Pick<
  Run,
  "botId" | "dispatchedFromRunId" | "executionKind" | "title" | "trigger" | "userId"
>;

export type Runner = ReturnType<typeof createRunner>;

/** Lets bots work. `pace` 1 is as lively as a model, 0 does all at once. */
export function createRunner(store: Store, threads: Threads, chats: Chats, pace: number) {
  const active = new Map<string, { work: Work; done: Promise<void> }>();

  function start({ thread, botId, userId, text, trigger = "user", id, ...given }: NewRun): RunRow {
    const turn = given.turn ?? turnFor(text, workplace(store, chats, { thread, botId, userId }));
    return begin(thread, { botId, userId, trigger }, turn, id);
  }

  function begin(thread: Thread, origin: RunOrigin, turn: Turn, id: string = randomUUID()): RunRow {
    const now = new Date().toISOString();
    const run = threads.runs.save({
      ...origin,
      id,
      taskId: randomUUID(),
      threadId: thread.id,
      status: "running",
      routineId: null,
      modelProvider: null,
      modelId: null,
      error: null,
      startedAt: now,
      completedAt: null,
      createdAt: now,
      afterSeq: store.events.head(thread.id),
    });
    const work = createWork(threads, thread, run, (title, task) =>
      begin(thread, { ...origin, executionKind: "task", title, dispatchedFromRunId: run.id }, task),
    );
    const done = follow(work, turn).finally(() => active.delete(run.id));
    active.set(run.id, { work, done });
    return run;
  }

  async function follow(work: Work, turn: Turn) {
    const { run, thread, stop } = work;
    const { trigger, executionKind, title } = run;
    work.emit("run.started", { trigger, executionKind, title });
    try {
      let next = turn.next("");
      while (!next.done) {
        await setTimeout(next.value.wait * pace, undefined, { signal: stop.signal });
        next = turn.next(await work.take(next.value));
      }
      finish(run, thread, "completed");
    } catch (error) {
      if (stop.signal.aborted) {
        work.keepWritten();
        finish(run, thread, "cancelled");
      } else finish(run, thread, "failed", error instanceof Error ? error.message : "Failed");
    }
  }

  function finish(run: RunRow, thread: Thread, status: FinalStatus, error: string | null = null) {
    store.together(() => {
      settleCards(threads, thread, run, status);
      const completedAt = new Date().toISOString();
      threads.runs.save(Object.assign(run, { status, error, completedAt }));
      const from = { botId: run.botId, runId: run.id };
      threads.emit(thread, `run.${status}`, error === null ? {} : { error }, from);
    });
  }

  async function stopEach(isMeant: (work: Work) => boolean) {
    const meant = [...active.values()].filter(({ work }) => isMeant(work));
    for (const { work } of meant) work.stop.abort();
    await Promise.all(meant.map(({ done }) => done));
  }

  return {
    start,
    /** Resolves when the run has ended, in whatever way. */
    ended: async (run: RunRow) => active.get(run.id)?.done,
    /** False when no run of this thread asks by this message. */
    answer(threadId: string, answer: Answer) {
      const work = active.get(answer.runId)?.work;
      return work?.thread.id === threadId && work.answer(answer);
    },
    /** Lets the runs of this bot go on that wait for the user at its computer. */
    releaseComputer(botId: string, reason: ComputerReleaseReason) {
      for (const { work } of active.values()) if (work.run.botId === botId) work.release(reason);
    },
    stop: (threadId: string) => stopEach(({ thread }) => thread.id === threadId),
    /** A server that was killed has left runs behind that nobody works on any more. */
    endLeftovers(threadOf: (run: RunRow) => Thread | undefined) {
      for (const run of threads.runs.list()) {
        if (run.completedAt) continue;
        const thread = threadOf(run);
        if (thread) finish(run, thread, "failed", "The server was restarted. Try again.");
      }
    },
    close: () => stopEach(() => true),
  };
}

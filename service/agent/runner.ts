import { randomUUID } from "node:crypto";
import { setTimeout } from "node:timers/promises";
import type { RunTrigger } from "#contract/messages/runs.ts";
import type { ThreadMessage } from "#contract/messages/message.ts";
import type { Store } from "../store.ts";
import type { RunRow, Thread, Threads } from "../threads.ts";
import type { Step } from "./steps.ts";
import { turnFor } from "./turns.ts";

interface Active {
  thread: Thread;
  stop: AbortController;
  done: Promise<void>;
  /** What the reply says so far. It stays when the user stops the run. */
  written: string;
  question?: { message: ThreadMessage; answer: (text: string) => void };
}

export interface NewRun {
  thread: Thread;
  botId: string;
  userId: string;
  text: string;
  trigger?: RunTrigger;
}

export type Runner = ReturnType<typeof createRunner>;

/** Lets bots work. `pace` 1 is as lively as a model, 0 does all at once. */
export function createRunner(store: Store, threads: Threads, pace: number) {
  const active = new Map<string, Active>();

  function start({ thread, botId, userId, text, trigger = "user" }: NewRun): RunRow {
    const now = new Date().toISOString();
    const run = threads.runs.save({
      id: randomUUID(),
      taskId: randomUUID(),
      threadId: thread.id,
      botId,
      userId,
      status: "running",
      trigger,
      routineId: null,
      modelProvider: null,
      modelId: null,
      error: null,
      startedAt: now,
      completedAt: null,
      createdAt: now,
      afterSeq: store.events.head(thread.id),
    });
    const work: Active = {
      thread,
      stop: new AbortController(),
      done: Promise.resolve(),
      written: "",
    };
    active.set(run.id, work);
    work.done = follow(run, work, text).finally(() => active.delete(run.id));
    return run;
  }

  async function follow(run: RunRow, work: Active, text: string) {
    emit(run, work.thread, "run.started", { trigger: run.trigger });
    const turn = turnFor(text);
    try {
      let next = turn.next("");
      while (!next.done) {
        await setTimeout(next.value.wait * pace, undefined, { signal: work.stop.signal });
        next = turn.next(await take(run, work, next.value));
      }
      finish(run, work.thread, "completed");
    } catch (error) {
      if (work.stop.signal.aborted) {
        keepWritten(run, work);
        finish(run, work.thread, "cancelled");
      } else finish(run, work.thread, "failed", error instanceof Error ? error.message : "Failed");
    }
  }

  async function take(run: RunRow, work: Active, step: Step): Promise<string> {
    const { id: runId, botId } = run;
    switch (step.do) {
      case "event":
        emit(run, work.thread, step.type, step.payload);
        if ("delta" in step.payload) work.written += String(step.payload.delta);
        break;
      case "say":
        threads.post(work.thread, { role: "bot", botId, runId, blocks: step.blocks });
        work.written = "";
        break;
      case "fail":
        throw new Error(step.error);
      case "ask": {
        const blocks = [step.block];
        const message = threads.post(work.thread, { role: "bot", botId, runId, blocks });
        return waitForAnswer(run, work, message);
      }
    }
    return "";
  }

  function keepWritten({ id: runId, botId }: RunRow, { thread, written: text }: Active) {
    if (text) threads.post(thread, { role: "bot", botId, runId, blocks: [{ kind: "text", text }] });
  }

  async function waitForAnswer(run: RunRow, work: Active, message: ThreadMessage) {
    threads.runs.save(Object.assign(run, { status: "waiting_input" }));
    emit(run, work.thread, "run.waiting_input", { userId: run.userId });
    const text = await new Promise<string>((resolve, reject) => {
      work.question = { message, answer: resolve };
      work.stop.signal.addEventListener("abort", () => reject(new Error("Stopped")));
    });
    delete work.question;
    threads.runs.save(Object.assign(run, { status: "running" }));
    emit(run, work.thread, "run.started", { trigger: "resume" });
    return text;
  }

  /** False when the run asks nothing, or not by this message. */
  function answer(runId: string, messageId: string, text: string, isDismissed: boolean) {
    const work = active.get(runId);
    if (work?.question?.message.id !== messageId) return false;
    const { message } = work.question;
    threads.revise(
      work.thread,
      message,
      message.blocks.map((block) => {
        if (block.kind !== "ask") return block;
        if (isDismissed) return { ...block, status: "answered", dismissed: true };
        // A secret reaches the bot alone.
        return { ...block, status: "answered", ...(block.input !== "secret" && { answer: text }) };
      }),
    );
    work.question.answer(text);
    return true;
  }

  function emit(run: RunRow, thread: Thread, ...[type, payload]: EventParts) {
    threads.emit(thread, type, payload, { botId: run.botId, runId: run.id });
  }

  function finish(run: RunRow, thread: Thread, status: FinalStatus, error: string | null = null) {
    store.together(() => {
      const completedAt = new Date().toISOString();
      threads.runs.save(Object.assign(run, { status, error, completedAt }));
      emit(run, thread, `run.${status}`, error === null ? {} : { error });
    });
  }

  async function stop(threadId: string) {
    const own = [...active.values()].filter(({ thread }) => thread.id === threadId);
    for (const work of own) work.stop.abort();
    await Promise.all(own.map(({ done }) => done));
  }

  return {
    start,
    answer,
    stop,
    /** A server that was killed has left runs behind that nobody works on any more. */
    endLeftovers(threadOf: (run: RunRow) => Thread | undefined) {
      for (const run of threads.runs.list()) {
        if (run.completedAt) continue;
        const thread = threadOf(run);
        if (thread) finish(run, thread, "failed", "The server was restarted. Try again.");
      }
    },
    async close() {
      for (const { stop: controller } of active.values()) controller.abort();
      await Promise.all([...active.values()].map(({ done }) => done));
    },
  };
}

type FinalStatus = "cancelled" | "completed" | "failed";
type EventParts = [type: Parameters<Threads["emit"]>[1], payload: object];

/*
 * Carries out the steps of one run on the stored thread and lets the user reach the run while it
 * waits. take() handles one step and returns a string for the script: the id of a posted message,
 * the user's answer or the reason for a release. The functions share the text written so far, the
 * open question and the resolver of the current wait. answer() and release() end a wait through
 * that resolver, and aborting `stop` rejects it.
 */
import type { ComputerReleaseReason } from "#contract/computers/computer.ts";
import type { ProductEvent } from "#contract/messages/events.ts";
import type { ThreadMessage } from "#contract/messages/message.ts";
import type { RunStatus } from "#contract/primitives.ts";
import { updateCloudAgentMessages } from "#shared/thread/cloud-agents.ts";
import { releasedTakeoverComputerBlocks } from "#shared/thread/takeover.ts";
import type { NewMessage, RunRow, Thread, Threads } from "../threads.ts";
import type { AskBlock, Step, Turn } from "./steps.ts";

export interface Answer {
  runId: string;
  messageId: string;
  answer: string;
  /**
   * When set, the question is stored as dismissed and without the text of `answer`.
   */
  dismiss?: true | undefined;
}

export type Work = ReturnType<typeof createWork>;

/** Carries out the steps of one run. */
export function createWork(
  threads: Threads,
  thread: Thread,
  run: RunRow,
  dispatch: (title: string, turn: Turn) => RunRow,
) {
  // Marks events and messages as belonging to this run. release() finds the run's own messages by
  // this runId.
  const from = { botId: run.botId, runId: run.id };
  const stop = new AbortController();
  /** What the reply says so far. It stays when the user stops the run. */
  let written = "";
  // Set while a question is open. The first answer clears it, so a second one to the same message
  // is turned away.
  let question: { message: ThreadMessage; block: AskBlock } | undefined;
  let resume: ((answer: string) => void) | undefined;

  const emit = (type: ProductEvent["type"], payload: object) =>
    threads.emit(thread, type, payload, from);

  function post(blocks: NewMessage["blocks"], role: NewMessage["role"] = "bot") {
    // The posted message takes the place of the text streamed before it, so keepWritten() must not
    // post that text again.
    written = "";
    return threads.post(thread, { ...from, role, blocks });
  }

  async function take(step: Step): Promise<string> {
    switch (step.do) {
      case "event":
        keep(emit(step.type, step.payload));
        return "";
      case "say":
        return post(step.blocks, step.role).id;
      case "ask":
        // The question has to be in place before the wait begins, because answer() accepts nothing
        // without it.
        question = { message: post([step.block]), block: step.block };
        return waitForUser("waiting_input", "run.waiting_input");
      case "await takeover":
        return waitForUser("waiting_takeover", "computer.takeover.requested");
      case "dispatch": {
        const { title, turn } = step;
        // Dispatched before the card is posted, since the card needs the new run's id.
        const runId = dispatch(title, turn).id;
        return post([{ kind: "background_task", runId, title, status: "running" }]).id;
      }
      case "fail":
        throw new Error(step.error);
      default:
        // Fails to compile when Step gains a kind that has no case here.
        return step satisfies never;
    }
  }

  /** What an event changes beyond the live reply. */
  function keep({ type, payload }: ProductEvent) {
    if ("delta" in payload) written += String(payload["delta"]);
    if (type !== "thread.cloud_agent") return;
    // An event without a known messageId changes no stored message.
    const card = threads.messages.get(String(payload["messageId"]));
    if (!card) return;
    threads.messages.save(Object.assign(card, updateCloudAgentMessages([card], payload)[0]));
  }

  async function waitForUser(status: RunStatus, type: ProductEvent["type"]) {
    // The status is saved before the event goes out, so whoever reads the run on hearing of it
    // finds it waiting.
    threads.runs.save(Object.assign(run, { status }));
    emit(type, { userId: run.userId });
    const text = await new Promise<string>((resolve, reject) => {
      resume = resolve;
      // After a Stop the lines below the await are skipped, so the run isn't set back to
      // "running".
      stop.signal.addEventListener("abort", () => reject(new Error("Stopped")));
    });
    threads.runs.save(Object.assign(run, { status: "running" }));
    emit("run.started", { trigger: "resume" });
    return text;
  }

  /** False when the run asks nothing, or not by this message. */
  function answer({ messageId, answer: text, dismiss }: Answer) {
    if (question?.message.id !== messageId) return false;
    const { message, block } = question;
    question = undefined;
    const isSecret = block.input === "secret";
    // A dismissed question keeps only that fact, a secret keeps nothing, and any other question
    // keeps its text. "Friday" is stored as { answer: "Friday" }, but for a secret the block just
    // becomes "answered".
    const outcome = dismiss ? { dismissed: dismiss } : isSecret ? {} : { answer: text };
    threads.revise(thread, message, [{ ...block, status: "answered", ...outcome }]);
    // Not even the bot reads a secret, so no reply can repeat it.
    resume?.(isSecret && !dismiss ? "saved" : text);
    return true;
  }

  function release(reason: ComputerReleaseReason) {
    // A release outside a takeover does nothing, so it can't resolve the wait for a question by
    // mistake.
    if (run.status !== "waiting_takeover") return;
    for (const message of threads.messagesOf(thread.id)) {
      const isOwn = message.runId === run.id;
      const blocks = isOwn ? releasedTakeoverComputerBlocks(message.blocks, reason) : null;
      if (blocks) threads.revise(thread, message, blocks);
    }
    emit("computer.takeover.released", { reason });
    // Comes after the cards are revised, so the script goes on with a thread that already shows
    // the release.
    resume?.(reason);
  }

  function keepWritten() {
    // The block is built before post() clears `written`, so the text isn't lost, and a second call
    // posts nothing.
    if (written) post([{ kind: "text", text: written }]);
  }

  return { run, thread, stop, emit, take, answer, release, keepWritten };
}

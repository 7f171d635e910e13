import type { MessageBlock } from "#contract/messages/blocks.ts";
import { isSecretAskBlock } from "../tools/asks.ts";
import type { LoadedMessage, LoadedThread } from "./loaded-thread.ts";

type ThreadWithAsks = Pick<LoadedThread, "messages" | "run" | "activeRuns">;

function waitingRuns({ run, activeRuns }: ThreadWithAsks) {
  return (activeRuns ?? (run ? [run] : [])).filter(({ status }) => status === "waiting_input");
}

const isUnanswered = (block: MessageBlock) => block.kind === "ask" && block.status !== "answered";

function messageIds(
  messages: readonly LoadedMessage[],
  runIds: readonly string[],
  isOpen: (block: MessageBlock) => boolean,
): Set<string> {
  if (runIds.length === 0) return new Set(); // as with every piece of a reply
  const asking = messages.filter(
    ({ runId, blocks }) => runId !== undefined && runIds.includes(runId) && blocks.some(isOpen),
  );
  return new Set(asking.map(({ id }) => id));
}

/** The messages whose question still waits for an answer. */
export function answerableAskMessageIds(thread: ThreadWithAsks | null | undefined): Set<string> {
  if (!thread) return new Set();
  const runIds = waitingRuns(thread).map(({ id }) => id);
  return messageIds(thread.messages, runIds, isUnanswered);
}

/** The messages with a request for a secret that this user may refuse: those of the user's runs. */
export function dismissableAskMessageIds(
  thread: ThreadWithAsks | null | undefined,
  userId: string | null | undefined,
): Set<string> {
  if (!thread || !userId) return new Set();
  const runIds = waitingRuns(thread)
    .filter((run) => run.userId === userId)
    .map(({ id }) => id);
  return messageIds(
    thread.messages,
    runIds,
    (block) => isSecretAskBlock(block) && isUnanswered(block),
  );
}

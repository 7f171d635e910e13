import type { MessageBlock, MessageBlockOf } from "#contract/messages/blocks.ts";

import type { LoadedMessage, LoadedThread } from "../thread/loaded-thread.ts";

export type AskBlock = MessageBlockOf<"ask">;
export type AskAction = NonNullable<AskBlock["actions"]>[number];

const approvalActions = ["allow", "always", "deny"];

/** A request for something that the bot itself must not read. */
export function isSecretAskBlock(block: MessageBlock): boolean {
  return block.kind === "ask" && block.input === "secret" && !block.approvalEffectId;
}

/** A request to allow an action, as opposed to a question that has answers to choose from. */
export function isApprovalAskBlock(block: MessageBlock): boolean {
  if (block.kind !== "ask" || !block.approvalEffectId) return false;
  const ids = block.actions?.map(({ id }) => id) ?? [];
  const isComplete = ids.includes("allow") && ids.includes("deny");
  return isComplete && ids.every((id) => approvalActions.includes(id));
}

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

/** The action that an answer means, be it the action's id or its label typed by hand. */
export function resolveAskChoice(
  answer: string | null | undefined,
  actions: readonly AskAction[] | undefined,
): AskAction | undefined {
  const chosen = answer?.trim();
  if (!chosen) return undefined;
  return (
    actions?.find(({ id }) => id === chosen) ??
    actions?.find(({ label }) => label.trim().toLowerCase() === chosen.toLowerCase())
  );
}

export function selectedAskActionLabel(
  answer: string,
  actions: readonly AskAction[] | undefined,
): string {
  return resolveAskChoice(answer, actions)?.label ?? answer;
}

/*
 * Holds the rules for a run's status and trigger: the groups of statuses, the legal moves between
 * them, and which triggers stand for background work or conversation. The checks take plain
 * strings, so values from outside can be passed unparsed. An unknown status belongs to no group
 * and can't move anywhere.
 */
import type { RunStatus } from "#contract/primitives.ts";

/** Waiting in the queue, leased to a worker, or executing. */
export const WORKING_RUN_STATUSES = ["queued", "leased", "running"] as const;

export const WAITING_ON_USER_RUN_STATUSES = ["waiting_input", "waiting_takeover"] as const;

export const ACTIVE_RUN_STATUSES = [
  ...WORKING_RUN_STATUSES,
  ...WAITING_ON_USER_RUN_STATUSES,
] as const;

/** While a run waits for an answer, the next one in its bot's queue may start. */
export const QUEUE_HOLDING_RUN_STATUSES = [...WORKING_RUN_STATUSES, "waiting_takeover"] as const;

/**
 * A run can't start straight from the queue, but has to be leased first. Completed and cancelled
 * runs stay so, while a failed one may be queued again. The Record type demands an entry for each
 * status of the contract.
 */
export const RUN_STATUS_TRANSITIONS: Readonly<Record<RunStatus, readonly RunStatus[]>> = {
  queued: ["leased", "cancelled"],
  leased: ["running", "queued", "cancelled"],
  running: ["waiting_input", "waiting_takeover", "completed", "failed", "cancelled", "leased"],
  waiting_input: ["queued", "leased", "cancelled"],
  waiting_takeover: ["queued", "leased", "cancelled"],
  completed: [],
  failed: ["queued"],
  cancelled: [],
};

/** Runs of these stay out of the thread's run state and of what its bot shows. */
export const BACKGROUND_RUN_TRIGGERS = ["tickets"] as const;

export const STEERING_CONTINUATION_PROMPT = "Respond to the user's steering context.";

/**
 * A missing status or trigger is on none of the lists used here.
 */
const includes = (list: readonly string[], text: string | null | undefined) =>
  list.includes(text ?? "");

export function canTransition(from: string, to: string): boolean {
  // Searches the table's own entries, because indexing it with "toString" would find an inherited
  // function.
  const moves = Object.entries(RUN_STATUS_TRANSITIONS).find(([status]) => status === from);
  return moves !== undefined && includes(moves[1], to);
}

/**
 * Throws for unknown statuses as well, since they have no legal moves.
 */
export function assertTransition(from: string, to: string): void {
  if (!canTransition(from, to)) throw new Error(`Illegal run transition ${from} -> ${to}`);
}

export function isActive(status: string): boolean {
  return includes(ACTIVE_RUN_STATUSES, status);
}

export function isRunWorking(status?: string): boolean {
  return includes(WORKING_RUN_STATUSES, status);
}

export function isRunWaitingOnUser(status?: string): boolean {
  return includes(WAITING_ON_USER_RUN_STATUSES, status);
}

/**
 * A failed run counts as over here, although it may still go back to the queue.
 */
export function isTerminal(status: string): boolean {
  return includes(["completed", "failed", "cancelled"], status);
}

export function isBackgroundRunTrigger(trigger?: string | null): boolean {
  return includes(BACKGROUND_RUN_TRIGGERS, trigger);
}

/**
 * Lists the exceptions, so a missing or new trigger counts as conversational.
 */
export function isConversationalRun(trigger?: string | null): boolean {
  return !includes(["routine", "webhook", "created", "tickets", "bot_message"], trigger);
}

/**
 * Not the opposite of the check above: runs from a webhook, tickets or a bot's message aren't
 * conversational, yet they read the history.
 */
export function runReadsThreadHistory(trigger: string): boolean {
  return trigger !== "created" && trigger !== "routine";
}

export function nextFence(fence: number): number {
  return fence + 1;
}

/**
 * `hasOwn` keeps inherited names from passing as statuses, which makes the type guard hold.
 */
const isRunStatus = (status: string): status is RunStatus =>
  Object.hasOwn(RUN_STATUS_TRANSITIONS, status);

/** A newer server may send a status that this client doesn't know. */
export const runStatusOf = (status: string | undefined): RunStatus | undefined =>
  status && isRunStatus(status) ? status : undefined;

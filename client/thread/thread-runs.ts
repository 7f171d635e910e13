/*
 * Works out what the start, wait, release and end of a run change in a thread: its runs, its
 * members' status, the live reply and the name shown on a busy computer. Each exported function
 * reads the thread as it stands and returns partial changes for the caller to merge. The same run
 * can stand both in run, the one in front, and in activeRuns, so the helpers look in both places
 * and change both. A thread may lack activeRuns, and then run alone counts.
 */
import type { RunExecutionKind } from "#contract/messages/runs.ts";
import type { RunStatus } from "#contract/primitives.ts";
import { isActive, isBackgroundRunTrigger, isRunWaitingOnUser } from "#shared/runs/run-status.ts";
import { filterChanged, mapChanged } from "#shared/thread/keep-identity.ts";
import { progressMessageId } from "#shared/thread/live-message.ts";
import { takeLiveMessage } from "#shared/thread/live-messages.ts";
import type { LoadedRun, LoadedThread, ThreadEvent } from "#shared/thread/loaded-thread.ts";
import { optionalText } from "#shared/thread/payload.ts";
import { runFailureError } from "#shared/thread/run-events.ts";

/** What an event changes in a thread. */
export type ThreadChanges = Partial<LoadedThread>;

/**
 * An empty list is not replaced by run: it says that nothing is active.
 */
function activeRunsOf({ activeRuns, run }: LoadedThread): LoadedRun[] {
  return activeRuns ?? (run ? [run] : []);
}

/**
 * Looks at run first, since a failed run stays there after runEnded has taken it off the list.
 */
function knownRun({ activeRuns, run }: LoadedThread, runId?: string): LoadedRun | undefined {
  return run?.id === runId ? (run ?? undefined) : activeRuns?.find(({ id }) => id === runId);
}

function withoutLiveReply(thread: LoadedThread, event: ThreadEvent): LoadedThread["messages"] {
  return takeLiveMessage(thread.messages, progressMessageId(event)).remaining;
}

/** Changes a run wherever the thread lists it. A list that a thread doesn't have stays absent. */
function changeRun(
  { run, activeRuns }: LoadedThread,
  runId: string | undefined,
  change: (run: LoadedRun) => LoadedRun,
): ThreadChanges {
  const changeIt = (other: LoadedRun) => (other.id === runId ? change(other) : other);
  // The run is returned even if it is unchanged, as the same object, and takeoverReleased compares
  // it to see whether anything happened.
  return {
    run: run && changeIt(run),
    ...(activeRuns && { activeRuns: mapChanged(activeRuns, changeIt) }),
  };
}

function changeMemberStatus(
  { members }: LoadedThread,
  botId: string | undefined,
  status: (current?: string) => string | undefined,
): ThreadChanges {
  if (!members || !botId) return {};
  const change = (member: (typeof members)[number]) => {
    const next = member.botId === botId ? status(member.status) : member.status;
    // An equal status gives back the same member object, so that the list needn't change.
    return next === member.status ? member : { ...member, status: next };
  };
  return { members: mapChanged(members, change) };
}

/**
 * An unknown kind counts as absent, and runStarted then keeps the kind the run had.
 */
function executionKind(payload: ThreadEvent["payload"]): RunExecutionKind | undefined {
  const kinds = ["legacy", "conversation", "task"] as const;
  return kinds.find((kind) => kind === payload?.["executionKind"]);
}

export function runStarted(thread: LoadedThread, event: ThreadEvent): ThreadChanges {
  const { runId, botId, payload } = event;
  if (isBackgroundRunTrigger(optionalText(payload, "trigger"))) return {};
  const members = changeMemberStatus(thread, botId, () => "running");
  if (!runId) return members;
  const kind = executionKind(payload);
  const title = optionalText(payload, "title");
  // The order of the spreads matters: what is known of the run comes first, then status and error
  // start afresh, and bot, kind and title change only if the event names them.
  const started: LoadedRun = {
    ...knownRun(thread, runId),
    id: runId,
    status: "running",
    error: null,
    ...(botId && { botId }),
    ...(kind && { executionKind: kind }),
    ...(title && { title }),
  };
  // Taking the run out before it is appended keeps a repeated start from listing it twice:
  // starting r1 in [r1, r2] gives [r2, r1].
  const others = activeRunsOf(thread).filter(({ id, status }) => id !== runId && isActive(status));
  // A group goes on working while the failure of one of its bots is still to be seen.
  const { run } = thread;
  const keepsFailed = Boolean(thread.groupId) && run?.status === "failed" && run.id !== runId;
  return {
    ...members,
    activeRuns: [...others, started],
    run: keepsFailed ? run : started,
  };
}

/** The run waits for an answer, or for the user to take over the bot's computer. */
export function runWaits(thread: LoadedThread, event: ThreadEvent): ThreadChanges {
  const { runId, botId, payload } = event;
  const isTakeover = event.type === "computer.takeover.requested";
  const status: RunStatus = isTakeover ? "waiting_takeover" : "waiting_input";
  const payloadUser = payload?.["userId"];
  // Only a wait for input takes over a user id, and only if it is a string.
  const userId = !isTakeover && typeof payloadUser === "string" ? payloadUser : undefined;
  const waiting = { status, ...(userId !== undefined && { userId }) };
  const { computer } = thread;
  const changes = {
    messages: withoutLiveReply(thread, event),
    ...(isTakeover && computer?.busyBotName && { computer: { ...computer, busyBotName: null } }),
  };

  // Without a run id there is nothing to add to the list, so such an event changes no run.
  if (!runId || knownRun(thread, runId)) {
    const wait = (run: LoadedRun) => {
      const isWaiting = run.status === status && (userId === undefined || run.userId === userId);
      return isWaiting ? run : { ...run, ...waiting };
    };
    return { ...changes, ...changeRun(thread, runId, wait) };
  }
  const added = { id: runId, ...(botId && { botId }), ...waiting };
  // A run that already waits on the user stays in front, and the new one only joins the list.
  return {
    ...changes,
    activeRuns: [...activeRunsOf(thread), added],
    run: isRunWaitingOnUser(thread.run?.status) ? thread.run : added,
  };
}

/**
 * A member that has moved on to another status keeps it.
 */
const release = (status?: string) => (status === "waiting_takeover" ? "queued" : status);

export function takeoverReleased(thread: LoadedThread, event: ThreadEvent): ThreadChanges {
  const changes = changeRun(thread, event.runId, (run) =>
    run.status === "waiting_takeover" ? { ...run, status: "queued" } : run,
  );
  // If no run was waiting for a takeover, the member's status is left alone too, so a repeated
  // release has no effect.
  const isSame = changes.run === thread.run && changes.activeRuns === thread.activeRuns;
  if (isSame) return {};
  return { ...changes, ...changeMemberStatus(thread, event.botId, release) };
}

export function runEnded(thread: LoadedThread, event: ThreadEvent): ThreadChanges {
  const { runId } = event;
  const { run } = thread;
  const activeRuns =
    thread.activeRuns && filterChanged(thread.activeRuns, ({ id }) => id !== runId);
  const ended = knownRun(thread, runId);
  const error = runFailureError(event);
  // If r1 is in front and ends with [r1, r2] active, r2 moves up; if r2 ends, r1 stays. An error
  // overrides this below: the ended run itself is put in front as failed, even if another one was
  // there.
  const next = run && run.id === runId ? (activeRuns?.[0] ?? null) : run;
  return {
    messages: withoutLiveReply(thread, event),
    ...(activeRuns && { activeRuns }),
    run: ended && error !== null ? { ...ended, status: "failed", error } : next,
  };
}

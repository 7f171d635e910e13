/*
 * Turns server events into changes of a loaded thread. A map picks a fold by event type; the fold
 * returns only the fields that change, and these are merged into the thread together with the new
 * cursor. A reply in progress and a working subagent are held as live messages under derived ids,
 * until a written message takes their place. Nothing here compares an event's seq with the cursor,
 * so the caller has to leave out events that a snapshot already holds.
 */
import { updateCloudAgentMessages } from "#shared/thread/cloud-agents.ts";
import { durableSeq, upsertMessageById } from "#shared/thread/history.ts";
import { filterChanged, withChanges } from "#shared/thread/keep-identity.ts";
import {
  liveToolUpdate,
  type LiveUpdate,
  progressMessageId,
  reduceLiveMessageBlocks,
} from "#shared/thread/live-message.ts";
import {
  changeMoving,
  isDurableMessage,
  putLiveMessage,
  takeLiveMessage,
} from "#shared/thread/live-messages.ts";
import type {
  LiveThreadMessage,
  LoadedMessage,
  LoadedThread,
  ThreadEvent,
} from "#shared/thread/loaded-thread.ts";
import { optionalText, payloadBlocks, payloadRole, payloadText } from "#shared/thread/payload.ts";
import { replyMetadata } from "#shared/thread/replies.ts";
import {
  settleRunSubagents,
  stopsRunHelpers,
  subagentBlockFromPayload,
} from "#shared/thread/run-events.ts";
import {
  runEnded,
  runStarted,
  runWaits,
  takeoverReleased,
  type ThreadChanges,
} from "./thread-runs.ts";

/**
 * An absent or empty id adds no key at all, rather than one that is undefined.
 */
const sender = ({ botId, runId }: ThreadEvent) => ({
  ...(botId && { botId }),
  ...(runId && { runId }),
});

/**
 * Adds one update to the blocks the live reply has so far, or to none if this is the first. The id
 * has to come from progressMessageId, because messageWritten and the run folds use the same
 * function to find the reply and take it away.
 */
function replyGrew(thread: LoadedThread, event: ThreadEvent): ThreadChanges {
  const { type, payload = {} } = event;
  const update: LiveUpdate =
    type === "thread.progress" ? { type: "progress", payload } : liveToolUpdate(payload);
  const id = progressMessageId(event);
  const { previous } = takeLiveMessage(thread.messages, id);
  const blocks = reduceLiveMessageBlocks(previous?.blocks ?? [], update);
  const live: LiveThreadMessage = { id, role: "bot", blocks, ...sender(event) };
  return { messages: putLiveMessage(thread.messages, live) };
}

const holdsAgent = (message: LoadedMessage, agentId: string) =>
  message.blocks.some((block) => block.kind === "subagent" && block.agentId === agentId);

/**
 * Each agent id has one live message, whose single block is built from this event's payload alone:
 * nothing is carried over from the block before.
 */
function subagentMoved(thread: LoadedThread, event: ThreadEvent): ThreadChanges {
  const { payload = {} } = event;
  // An empty agentId falls through as well. Events with neither an agent id nor an id of their own
  // share the message "subagent:live".
  const agentId = payloadText(payload, "agentId") || event.id || "live";
  const id = `subagent:${agentId}`;
  const { previous } = takeLiveMessage(thread.messages, id);
  // Its end is part of a message already, and a late event must not bring it back to life.
  const isOver = !previous && thread.messages.some((message) => holdsAgent(message, agentId));
  if (isOver) return {};
  const name = payload["name"] ?? "subagent";
  const block = subagentBlockFromPayload({ ...payload, agentId, name });
  const live: LiveThreadMessage = { id, role: "bot", blocks: [block], ...sender(event) };
  return { messages: putLiveMessage(thread.messages, live) };
}

/**
 * Role, blocks, run and bot come from the event alone, so an update must carry them in full. The
 * existing message fills in a seq, call id or nonce that the event lacks, and its thread id and
 * creation time win over the event's.
 */
function durableMessage(
  thread: LoadedThread,
  event: ThreadEvent,
  id: string,
  existing?: LoadedMessage,
): LoadedMessage {
  const { payload = {} } = event;
  const { seq, callId } = payload;
  return {
    id,
    threadId: existing?.threadId ?? thread.threadId,
    seq: typeof seq === "number" ? seq : existing?.seq,
    createdAt: existing?.createdAt ?? event.createdAt,
    runId: event.runId,
    role: payloadRole(payload),
    callId: typeof callId === "string" ? callId : existing?.callId,
    clientNonce: optionalText(payload, "clientNonce") ?? existing?.clientNonce,
    blocks: payloadBlocks(payload),
    botId: event.botId ?? optionalText(payload, "botId"),
    ...replyMetadata(payload, existing),
  };
}

function messageWritten(thread: LoadedThread, event: ThreadEvent): ThreadChanges {
  const { payload = {} } = event;
  // Without a message id the event's own id serves, then its seq, as in "msg:7".
  const id = payloadText(payload, "messageId") || event.id || `msg:${event.seq ?? 0}`;
  const existing = thread.messages.findLast((message) => message.id === id);
  const { seq } = payload;
  // It belongs above a loaded message, to a part of the thread that isn't loaded.
  const isNotLoaded =
    event.type === "thread.message.updated" &&
    !existing &&
    typeof seq === "number" &&
    thread.messages.some((message) => (durableSeq(message) ?? -1) > seq);
  // With seqs 40 to 60 loaded, an update of an unknown message with seq 12 is dropped, but one
  // with seq 61 is added. The cursor moves on either way.
  if (isNotLoaded) return {};

  const message = durableMessage(thread, event, id, existing);
  const { remaining } = takeLiveMessage(thread.messages, progressMessageId(event));
  const others = changeMoving(remaining, (moving) =>
    filterChanged(moving, (other) => {
      // Only live messages give way to the new one. A durable message that holds the same subagent
      // stays.
      if (isDurableMessage(other)) return true;
      return !other.blocks.some(
        (block) => block.kind === "subagent" && holdsAgent(message, block.agentId),
      );
    }),
  );
  return { messages: upsertMessageById(others, message) };
}

/**
 * An empty result means that the event moves the cursor and nothing else.
 */
type Fold = (thread: LoadedThread, event: ThreadEvent) => ThreadChanges;

/** The events that concern a thread's snapshot, each with what it changes besides the cursor. */
const folds = new Map<ThreadEvent["type"], Fold>([
  ["thread.cleared", () => ({ messages: [], olderCursor: null, run: null, activeRuns: [] })],
  ["run.started", runStarted],
  ["run.waiting_input", runWaits],
  ["computer.takeover.requested", runWaits],
  ["computer.takeover.released", takeoverReleased],
  ["run.completed", runEnded],
  ["run.failed", runEnded],
  ["run.cancelled", runEnded],
  ["thread.progress", replyGrew],
  ["agent.tool.called", replyGrew],
  ["agent.tool.completed", () => ({})],
  ["thread.subagent", subagentMoved],
  [
    "thread.cloud_agent",
    ({ messages }, { payload = {} }) => ({ messages: updateCloudAgentMessages(messages, payload) }),
  ],
  ["thread.message.created", messageWritten],
  ["thread.message.updated", messageWritten],
]);

/**
 * Folds one event into a thread. It costs what it changes, however long the thread and the reply
 * are, and what it doesn't change stays the same object.
 */
export function applyMobileThreadEvent(thread: LoadedThread, event: ThreadEvent): LoadedThread;
export function applyMobileThreadEvent(
  thread: LoadedThread | null | undefined,
  event: ThreadEvent,
): LoadedThread | null | undefined;
export function applyMobileThreadEvent(
  thread: LoadedThread | null | undefined,
  event: ThreadEvent,
): LoadedThread | null | undefined {
  if (!thread) return thread;
  // This has to come before the fold, which works on the settled messages. Were the fold given the
  // original thread, the messages returned by runEnded would replace the settled ones.
  const settled = stopsRunHelpers(event)
    ? withChanges(thread, { messages: settleRunSubagents(thread.messages, event.runId) })
    : thread;
  const fold = folds.get(event.type);
  // An event type without a fold doesn't move the cursor either.
  if (!fold) return thread;
  return withChanges(settled, { cursor: event.seq ?? thread.cursor, ...fold(settled, event) });
}

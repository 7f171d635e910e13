/*
 * Replays a thread's stored events into the list of messages to show. Each event is normalised,
 * then changes one shared projection that holds finished messages, replies still being written and
 * subagent cards. A created message of a run replaces that run's live reply and the cards of the
 * subagents in its blocks, and later subagent events of those agents are ignored. Events build on
 * what came before them, so they have to arrive in the order they happened. At the end the durable
 * messages come first, then subagents, then replies that have blocks.
 */
import type { MessageBlock } from "#contract/messages/blocks.ts";
import type { ProductEvent } from "#contract/messages/events.ts";
import type { ThreadMessage } from "#contract/messages/message.ts";
import type { Run } from "#contract/messages/runs.ts";
import { isRecord } from "#contract/record.ts";
import { cloudAgentBlockFromPayload } from "../../thread/cloud-agents.ts";
import { mapChanged } from "../../thread/keep-identity.ts";
import {
  liveToolUpdate,
  progressMessageId,
  reduceLiveMessageBlocks,
} from "../../thread/live-message.ts";
import { payloadRole, payloadText } from "../../thread/payload.ts";
import { replyMetadata } from "../../thread/replies.ts";
import {
  isRunTerminalEvent,
  settleRunSubagents,
  stopsRunHelpers,
  subagentBlockFromPayload,
} from "../../thread/run-events.ts";

/** A thread event as a database returns it. */
export type StoredEvent = Omit<ProductEvent, "createdAt" | "payload"> & {
  createdAt: string | Date;
  payload?: unknown;
};

interface Projection {
  durable: ThreadMessage[];
  /** Replies being written, by message id. */
  replies: Map<string, ThreadMessage>;
  /** By agent id. */
  subagents: Map<string, ThreadMessage>;
  /** Agents whose end is part of a durable message. */
  finishedAgents: Set<string>;
}

interface ReadEvent extends Omit<StoredEvent, "createdAt" | "payload"> {
  createdAt: string;
  payload: Record<string, unknown>;
}

/**
 * Brings both forms of event to one shape: a `Date` becomes an ISO string, and a payload that is
 * no record becomes an empty one, so later steps can read its fields without checks.
 */
function readEvent(event: StoredEvent): ReadEvent {
  const { createdAt, payload } = event;
  return {
    ...event,
    createdAt: typeof createdAt === "string" ? createdAt : createdAt.toISOString(),
    payload: isRecord(payload) ? payload : {},
  };
}

function messageOf(event: ReadEvent, id: string, blocks: MessageBlock[]): ThreadMessage {
  const { threadId, seq, botId, runId, createdAt } = event;
  return { id, threadId, seq, botId, ...(runId && { runId }), role: "bot", blocks, createdAt };
}

/**
 * An event of no run can't say which reply it ends, so it ends them all.
 */
function dropReply({ replies }: Projection, event: ReadEvent) {
  if (event.runId) replies.delete(progressMessageId(event));
  else replies.clear();
}

/** As they were stored, since whoever shows them judges what can be read. */
function storedBlocks({ blocks }: ReadEvent["payload"]): MessageBlock[] {
  return Array.isArray(blocks) ? blocks : [];
}

function messageCreated(projection: Projection, event: ReadEvent) {
  const { callId, clientNonce } = event.payload;
  // What a person writes meanwhile ends no reply.
  if (event.runId || payloadRole(event.payload) === "bot") dropReply(projection, event);
  const id = payloadText(event.payload, "messageId") || event.id;
  const message: ThreadMessage = {
    ...messageOf(event, id, storedBlocks(event.payload)),
    role: payloadRole(event.payload),
    ...(typeof callId === "string" && { callId }),
    ...(typeof clientNonce === "string" && { clientNonce }),
    ...replyMetadata(event.payload),
  };
  projection.durable.push(message);
  // A subagent in the message's own blocks now lives there, so its separate card goes. Its id is
  // kept, or a late event would bring the card back beside the message.
  for (const block of message.blocks) {
    if (!isRecord(block) || block.kind !== "subagent") continue;
    projection.finishedAgents.add(block.agentId);
    projection.subagents.delete(block.agentId);
  }
}

function cloudAgentMoved(projection: Projection, { payload }: ReadEvent) {
  const card = cloudAgentBlockFromPayload(payload);
  const messageId = payloadText(payload, "messageId");
  projection.durable = mapChanged(projection.durable, (message) => {
    // A card is swapped in place only where message and agent both match, so the other blocks keep
    // their positions.
    if (message.id !== messageId) return message;
    const blocks = message.blocks.map((block) =>
      isRecord(block) && block.kind === "cloud_agent" && block.agentId === card.agentId
        ? card
        : block,
    );
    return { ...message, blocks };
  });
}

function replyGrew({ replies }: Projection, event: ReadEvent) {
  const id = progressMessageId(event);
  const { type, payload } = event;
  const update =
    type === "thread.progress" ? { type: "progress" as const, payload } : liveToolUpdate(payload);
  // Each event adds to the blocks gathered so far, starting from none. The message around them is
  // rebuilt, so `seq` and `createdAt` are those of the latest event, while the map keeps the
  // reply's first position.
  const blocks = reduceLiveMessageBlocks(replies.get(id)?.blocks ?? [], update);
  replies.set(id, messageOf(event, id, blocks));
}

function subagentMoved({ subagents, finishedAgents }: Projection, event: ReadEvent) {
  const block = subagentBlockFromPayload(event.payload);
  if (finishedAgents.has(block.agentId)) return;
  subagents.set(block.agentId, messageOf(event, `subagent:${block.agentId}`, [block]));
}

function settleSubagents({ subagents }: Projection, runId?: string) {
  for (const [agentId, message] of subagents) {
    // Overwriting a key that exists neither moves it nor makes the loop visit it again. Should
    // nothing come back, the message stays as it was.
    const [settled = message] = settleRunSubagents([message], runId);
    subagents.set(agentId, settled);
  }
}

function projectEvent(projection: Projection, event: ReadEvent) {
  // Stands outside the chain below, so an event that stops helpers still goes through its own
  // branch there.
  if (stopsRunHelpers(event)) settleSubagents(projection, event.runId);
  if (isRunTerminalEvent(event)) dropReply(projection, event);
  else if (event.type === "thread.message.created") messageCreated(projection, event);
  else if (event.type === "thread.cloud_agent") cloudAgentMoved(projection, event);
  else if (event.type === "thread.subagent") subagentMoved(projection, event);
  else if (event.type === "thread.progress" || event.type === "agent.tool.called") {
    replyGrew(projection, event);
  } else if (event.type === "thread.cleared") Object.assign(projection, emptyProjection());
}

/**
 * Makes a new object on each call, since clearing a thread copies these fields over the projection
 * in use, and so forgets the finished agents as well.
 */
const emptyProjection = (): Projection => ({
  durable: [],
  replies: new Map(),
  subagents: new Map(),
  finishedAgents: new Set(),
});

/**
 * Rebuilds a thread's messages from its events. Given the thread's runs, the subagents of those
 * that no longer run are stopped. An updated message is expected in the event that created it.
 */
export function projectMessages(
  events: readonly StoredEvent[],
  runs?: readonly Pick<Run, "id" | "status">[],
): ThreadMessage[] {
  const projection = emptyProjection();
  for (const event of events) projectEvent(projection, readEvent(event));
  // A run that is missing from `runs` counts as not running, just like one with another status.
  // Without `runs`, subagents stay as the events left them.
  if (runs) {
    const running = new Set(runs.flatMap(({ id, status }) => (status === "running" ? id : [])));
    const owners = new Set([...projection.subagents.values()].map(({ runId }) => runId));
    for (const runId of owners) if (!running.has(runId ?? "")) settleSubagents(projection, runId);
  }
  const replies = [...projection.replies.values()].filter(({ blocks }) => blocks.length > 0);
  return [...projection.durable, ...projection.subagents.values(), ...replies];
}

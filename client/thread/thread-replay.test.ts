/*
 * Checks that a thread followed event by event shows the same messages as a projection of the
 * whole event list. Chance, fixed by a seed, builds four turns and interleaves them into one
 * history. The first test compares both sides after each event. The second loses the connection
 * now and then, brings in snapshots that are behind or ahead, repeats events, and compares at the
 * end. The seed in a failure's message tells which history to replay.
 */
import { describe, expect, test } from "vitest";
import type { MessageBlock } from "#contract/messages/blocks.ts";
import type { ProductEvent } from "#contract/messages/events.ts";
import type { ThreadSnapshot } from "#contract/messages/message.ts";
import { projectMessages } from "#shared/server/thread/projection.ts";
import { isDurableMessage } from "#shared/thread/live-messages.ts";
import type { LoadedMessage, LoadedThread } from "#shared/thread/loaded-thread.ts";
import { seededRandom } from "#tests/seeded-random.ts";
import { applyMobileThreadEvent } from "./thread-events.ts";
import { mobileThreadRefreshResult } from "./thread-refresh.ts";

type Step = Pick<ProductEvent, "type" | "payload">;
/**
 * Has to give a whole number from 0 to below - 1, as the result serves as an index and as a
 * length.
 */
type Random = (below: number) => number;

/**
 * Spaces at the edges, curly quotes and a blank line make it show when only one side trims or
 * alters the text.
 */
const pieces = ["Let me look", " at it.", " Here: ", "it is “done.” ", "\n\nNext", " one"];
const tools = ["web_search", "web_search", "read_file", "shell"];

/**
 * Builds all nine steps and then picks one, so each call draws three numbers whichever step it
 * returns. The streamed delta is listed twice and comes up in two of nine cases.
 */
function workStep(random: Random, agentId: string): Step {
  const delta = pieces[random(pieces.length)];
  const progress = { agentId, name: "Scout", task: "look", status: "running", progress: delta };
  const steps: Step[] = [
    { type: "thread.progress", payload: { delta, streaming: true } },
    { type: "thread.progress", payload: { delta, streaming: true } },
    { type: "thread.progress", payload: { text: "Searching…", activity: true } },
    { type: "thread.progress", payload: { delta, reset: true } },
    { type: "agent.tool.called", payload: { name: tools[random(tools.length)], executionId: "x" } },
    { type: "agent.tool.completed", payload: { executionId: "x" } },
    { type: "thread.subagent", payload: progress },
    { type: "thread.cloud_agent", payload: { messageId: agentId, agentId, status: "finished" } },
    { type: "thread.meta", payload: { activity: { thinking: true } } },
  ];
  return steps[random(steps.length)] ?? { type: "heartbeat", payload: {} };
}

function written(messageId: string, blocks: MessageBlock[], role = "bot"): Step {
  return { type: "thread.message.created", payload: { messageId, role, blocks } };
}

/** All that happens in one turn of a bot, from the user's message to its end. */
function turn(random: Random, runId: string): Step[] {
  // The cloud agent, the message that holds it and the subagent share this id. A fold that looked
  // at the id and not at the kind of block would mix them up.
  const agentId = `agent-${runId}`;
  // Each call draws its own 0 to 11 steps.
  const work = () => Array.from({ length: random(12) }, () => workStep(random, agentId));
  const cloudAgent = {
    kind: "cloud_agent",
    agentId,
    title: "Fix",
    status: "running",
    url: "",
  } as const;
  const subagent = {
    kind: "subagent",
    agentId,
    name: "Scout",
    task: "",
    status: "completed",
  } as const;
  const question: Step[] = [
    written(`${runId}-ask`, [{ kind: "ask", text: "Which one?" }]),
    { type: "run.waiting_input", payload: {} },
    { type: "run.started", payload: { trigger: "resume" } },
    ...work(),
  ];
  const endings = ["run.completed", "run.failed", "run.cancelled"] as const;
  // The cloud agent's message precedes the work that updates it. In about a third of the turns
  // subagent events follow the reply that already holds the finished subagent, and they must not
  // bring its live message back. The ending comes last, so no run stays active.
  return [
    written(`${runId}-user`, [{ kind: "text", text: "Please" }], "user"),
    { type: "run.started", payload: { trigger: "user" } },
    written(agentId, [cloudAgent]),
    ...work(),
    ...(random(3) === 0 ? question : []),
    written(`${runId}-reply`, [subagent, { kind: "text", text: "Done." }]),
    ...(random(3) === 0 ? work().filter(({ type }) => type === "thread.subagent") : []),
    { type: endings[random(endings.length)] ?? "run.completed", payload: {} },
  ];
}

/** Several bots at work at once: the order within each turn holds, all else is chance. */
function history(random: Random): ProductEvent[] {
  const turns = ["r1", "r2", "r3", "r4"].map((runId) => ({ runId, steps: turn(random, runId) }));
  const events: ProductEvent[] = [];
  while (turns.some(({ steps }) => steps.length > 0)) {
    const { runId, steps } = turns[random(turns.length)] ?? { runId: "", steps: [] };
    const step = steps.shift();
    // A turn with no steps left can still be drawn; the loop then simply draws again.
    if (!step) continue;
    // The seq is also the event's index in the list, on which serverSnapshot and the replay below
    // rely.
    const seq = events.length;
    events.push({
      ...step,
      id: `event-${seq}`,
      spaceId: "space",
      threadId: "thread",
      botId: `bot-${runId}`,
      runId,
      seq,
      createdAt: `2026-01-01T00:00:00.${String(seq).padStart(3, "0")}Z`,
      payload: { ...step.payload, seq },
    });
  }
  return events;
}

/**
 * Includes the event at the cursor: 4 takes events 0 to 4, and -1 takes none, which gives the
 * empty thread to start from. The run is null whatever the events say, so only the messages can be
 * compared.
 */
function serverSnapshot(events: ProductEvent[], cursor: number): ThreadSnapshot {
  const messages = projectMessages(events.slice(0, cursor + 1));
  return { threadId: "thread", groupId: "group", cursor, messages, olderCursor: null, run: null };
}

/** What both sides must agree on. Live messages have no place of their own in the thread. */
function visible(messages: LoadedMessage[]) {
  // A live message without blocks counts as absent. The others are keyed by id below, so their
  // order doesn't matter, while that of the durable ones does.
  const live = messages.filter(({ id, blocks }) => !isDurableMessage({ id }) && blocks.length > 0);
  return {
    durable: messages.filter(isDurableMessage),
    live: Object.fromEntries(
      live.map(({ id, role, botId, runId, blocks }) => [id, { role, botId, runId, blocks }]),
    ),
  };
}

const seeds = Array.from({ length: 40 }, (_, seed) => seed + 1);

describe("a thread followed event by event", () => {
  test("always shows what the server has", () => {
    for (const seed of seeds) {
      const events = history(seededRandom(seed));
      let thread: LoadedThread = serverSnapshot(events, -1);
      for (const event of events) {
        thread = applyMobileThreadEvent(thread, event);
        const server = serverSnapshot(events, event.seq);
        expect(visible(thread.messages), `seed ${seed}, ${event.seq}: ${event.type}`).toEqual(
          visible(server.messages),
        );
      }
      // Events such as thread.meta leave the cursor behind, but the last event of a history ends a
      // run and so brings it to the last seq.
      expect(thread).toMatchObject({ activeRuns: [], run: null, cursor: events.length - 1 });
    }
  });

  test("catches up after lost and repeated events", () => {
    for (const seed of seeds) {
      const random = seededRandom(seed);
      const events = history(random);
      let thread: LoadedThread = serverSnapshot(events, -1);
      let next = 0;
      while (next < events.length) {
        const event = events[next];
        next += 1;
        // As the screen does: what a snapshot already holds isn't folded a second time.
        if (event && event.seq > (thread.cursor ?? -1)) {
          thread = applyMobileThreadEvent(thread, event);
        }
        if (random(10) > 0) continue;
        // The connection is lost: a snapshot comes, perhaps late, and the stream starts over.
        const fetched = serverSnapshot(events, Math.max(-1, next - 3 + random(8)));
        // The snapshot reaches from two events behind the last one read to five ahead of it. Past
        // the end of the history, the slice stops by itself but the cursor has to be brought back.
        fetched.cursor = Math.min(fetched.cursor, events.length - 1);
        // Equal counters leave the cursors alone to decide whether the snapshot is taken.
        const generation = { requestGeneration: 1, currentGeneration: 1 };
        const epoch = { requestEpoch: 1, currentEpoch: 1 };
        const refresh = { fetched, onScreen: thread, ...generation, ...epoch };
        thread = mobileThreadRefreshResult(refresh).snapshot ?? thread;
        // Resumes up to four events early, to repeat some. With next at 10, the cursor at 11 and a
        // draw of 3, it goes on from min(10, 12) - 3 = 7, and events 7 to 11 are skipped by the
        // check above.
        next = Math.max(0, Math.min(next, (thread.cursor ?? -1) + 1) - random(5));
      }
      const server = serverSnapshot(events, events.length - 1);
      expect(visible(thread.messages), `seed ${seed}`).toEqual(visible(server.messages));
    }
  });
});

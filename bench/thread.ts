/*
 * Times the work on a thread that needs no page: folding incoming events into it, and preparing
 * its messages for the screen. Messages and events are built from plain counters, so each run gets
 * the same input. Building them stays outside the timed part.
 */
import { applyMobileThreadEvent } from "#client/thread/thread-events.ts";
import { reactionView } from "#features/thread/history/reaction-view.ts";
import type { LoadedMessage, LoadedThread, ThreadEvent } from "#shared/thread/loaded-thread.ts";
import { foldPeerReplies } from "#shared/thread/peer-replies.ts";
import { timeSeparatorIds } from "#shared/thread/transcript.ts";
import { type Measures, timeOf } from "./measure.ts";

const REPLIES = 20;
const PIECES = 200;
const firstDay = Date.UTC(2026, 0, 1);

const text = "The train leaves at nine. **Platform 4**, on the [left side](https://example.com). ";

/**
 * Messages stand ten minutes apart and hold one to five copies of the text. Number 7 is from the
 * bot, at 01:10 on the first day, with three copies.
 */
const message = (seq: number): LoadedMessage => ({
  id: `m${seq}`,
  seq,
  role: seq % 2 === 0 ? "user" : "bot",
  botId: "bot",
  createdAt: new Date(firstDay + seq * 600_000).toISOString(),
  blocks: [{ kind: "text", text: text.repeat(1 + (seq % 5)) }],
});

const messages = (count: number) => Array.from({ length: count }, (_, index) => message(index));

/** Replies as they come in: word by word, and then whole. */
function* replies(after: number): Generator<ThreadEvent> {
  // The messages already there are numbered from 0 to after - 1, so the events go on at after. A
  // reply takes 203 numbers: in a thread of 200 the first one starts at 200, has its pieces at 201
  // to 400, its message at 401 and its end at 402.
  for (let reply = 0, seq = after; reply < REPLIES; reply++) {
    const from = { botId: "bot", runId: `run${reply}` };
    yield { type: "run.started", id: `e${seq}`, seq: seq++, payload: { trigger: "user" }, ...from };
    for (let piece = 0; piece < PIECES; piece++) {
      const payload = { delta: `word${piece} `, streaming: true };
      yield { type: "thread.progress", id: `e${seq}`, seq: seq++, payload, ...from };
    }
    const payload = { ...message(seq), messageId: `m${seq}` };
    // The id is read before seq++ counts on, so id, seq and the message in the payload share one
    // number.
    yield { type: "thread.message.created", id: `e${seq}`, seq: seq++, payload, ...from };
    yield { type: "run.completed", id: `e${seq}`, seq: seq++, payload: {}, ...from };
  }
}

function foldedInASecond(length: number): number {
  const opened: LoadedThread = {
    threadId: "thread",
    botId: "bot",
    cursor: length,
    olderCursor: null,
    messages: messages(length),
    run: null,
    activeRuns: [],
  };
  // The generator is emptied beforehand, so that only the folding is timed. 20 replies give 4,060
  // events.
  const events = [...replies(length)];
  let thread = opened;
  const time = timeOf(() => {
    for (const event of events) thread = applyMobileThreadEvent(thread, event);
  });
  if (thread.messages.length !== length + REPLIES) throw new Error("A reply is missing");
  // The time is in milliseconds: 4,060 events in 20 ms make 203,000 a second.
  return (events.length / time) * 1000;
}

/** What stands on the screen of a thread, before any of it is drawn. */
function readTranscript(loaded: LoadedMessage[]) {
  const fold = foldPeerReplies(loaded, { includePeerReceipts: true });
  const { visibleMessages } = reactionView(fold, new Set(), new Map());
  timeSeparatorIds(visibleMessages);
}

export const thread: Measures = {
  "events folded a second, thread of 200": () => foldedInASecond(200),
  "events folded a second, thread of 5,000": () => foldedInASecond(5000),
  "transcript of 5,000 messages, ms"() {
    const loaded = messages(5000);
    return timeOf(() => readTranscript(loaded));
  },
};

import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { setResponseStreamingPreference } from "#client/stores/response-streaming.ts";
import type { LoadedThread, ThreadEvent } from "#shared/thread/loaded-thread.ts";
import { foldEvent } from "./live-events.ts";
import { createThreadHistory } from "./thread-history.ts";

const thread: LoadedThread = {
  threadId: "thread",
  botId: "bot",
  cursor: 10,
  messages: [{ id: "m1", seq: 1, role: "user", blocks: [{ kind: "text", text: "Hi" }] }],
  olderCursor: null,
  run: null,
};
const piece = (seq: number | undefined, delta: string): ThreadEvent => ({
  type: "thread.progress",
  ...(seq !== undefined && { seq }),
  runId: "run",
  payload: { delta },
});
const nextFrame = () => new Promise((resolve) => void requestAnimationFrame(resolve));

/** Events that follow a drawing wait 50 ms for theirs. */
async function nextDrawing() {
  await new Promise((resolve) => setTimeout(resolve, 60));
  await nextFrame();
}

function open() {
  const history = createThreadHistory();
  history.commitSnap(thread);
  const draw = vi.fn<() => void>();
  history.subscribe(draw);
  const reply = () => history.snapRef.current?.messages[1]?.blocks;
  return { history, draw, reply };
}

beforeEach(() => setResponseStreamingPreference("on"));

test("an event that the thread already holds isn't folded a second time", () => {
  const { history, reply } = open();
  history.expandedHistoryThread.current = "thread";
  foldEvent(history, piece(10, "old "));
  foldEvent(history, { type: "thread.cleared", seq: 9 });
  expect(history.snapRef.current).toBe(thread);
  expect([history.expandedHistoryThread.current, history.historyEpoch.current]).toEqual([
    "thread",
    0,
  ]);
  foldEvent(history, piece(11, "new "));
  foldEvent(history, piece(undefined, "words"));
  expect(reply()).toMatchObject([{ text: "new words" }]);
  foldEvent(history, { type: "thread.cleared", seq: 12 });
  expect([history.expandedHistoryThread.current, history.historyEpoch.current]).toEqual([null, 1]);
});

test("a copy of the thread that says the same isn't drawn", () => {
  const { history, draw } = open();
  history.commitSnap({ ...structuredClone(thread), cursor: 99 });
  expect(draw).not.toHaveBeenCalled();
});

test("all events between two frames cost one drawing", async () => {
  const { history, draw } = open();
  for (let seq = 11; seq <= 60; seq += 1) foldEvent(history, piece(seq, "word "));
  expect(draw).not.toHaveBeenCalled();
  await nextFrame();
  expect(draw).toHaveBeenCalledTimes(1);
  expect(history.shown()).toMatchObject({ composingBots: "bot", snap: { cursor: 60 } });
  foldEvent(history, { type: "agent.tool.completed", seq: 61 });
  await nextDrawing();
  expect(history.snapRef.current?.cursor).toBe(61);
  expect(draw).toHaveBeenCalledTimes(1); // nothing to see
});

test("a growing reply is drawn at once, then less often than frames come, and to its end", () => {
  vi.useFakeTimers({ toFake: ["requestAnimationFrame", "cancelAnimationFrame", "performance"] });
  onTestFinished(() => void vi.useRealTimers());
  const { history, draw } = open();
  for (let seq = 11; seq <= 20; seq += 1) {
    foldEvent(history, piece(seq, "word "));
    vi.advanceTimersToNextFrame();
    expect(draw).toHaveBeenCalled();
  }
  expect(draw).toHaveBeenCalledTimes(3);
  vi.advanceTimersByTime(64);
  expect(history.shown().snap?.cursor).toBe(20);
});

test("a reply that is hidden while it is written is there as soon as it may be shown", async () => {
  await setResponseStreamingPreference("off");
  const { history, draw } = open();
  foldEvent(history, piece(11, "word"));
  await nextFrame();
  expect(history.shown().snap?.messages).toEqual(thread.messages);
  foldEvent(history, piece(12, " by word"));
  await nextDrawing();
  expect(draw).toHaveBeenCalledTimes(1); // for the bot that writes
  await setResponseStreamingPreference("on");
  history.commitSnap(history.snapRef.current);
  expect(history.shown().snap?.messages).toHaveLength(2);
});

import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { ProductEvent } from "#contract/messages/events.ts";
import { answerRequests, noAnswer } from "#tests/network.ts";
import { saveApiBase } from "../account/server-change.ts";
import { clearSessionToken, loadSessionToken, saveSessionToken } from "../session/session.ts";
import { isServerReachable, noteServerReachable } from "./reachability.ts";
import { IDLE_TIMEOUT_MS, subscribeThread } from "./thread-stream.ts";

const event = (seq: number): ProductEvent => ({
  id: `e${seq}`,
  spaceId: "s",
  threadId: "t",
  botId: "b",
  seq,
  type: "thread.cleared",
  createdAt: "2026-01-01T00:00:00Z",
  payload: {},
});

/** A server's stream that the test writes, with a subscription that reads it. */
function openStream(onEvent: (event: ProductEvent) => void) {
  const stream = new TransformStream<Uint8Array, Uint8Array>();
  const writer = stream.writable.getWriter();
  writer.closed.catch(() => {});
  const sent = answerRequests(() => new Response(stream.readable));
  const controller = new AbortController();
  const ended = subscribeThread({ botId: "b" }, 4, onEvent, controller.signal);
  const send = (data: string) => writer.write(new TextEncoder().encode(`data: ${data}\n\n`));
  return {
    send,
    sendEvent: (seq: number) => send(JSON.stringify({ json: event(seq) })),
    ended,
    controller,
    writer,
    sent,
  };
}

beforeEach(async () => {
  await saveApiBase("agents.example");
  await saveSessionToken("mine");
  noteServerReachable(true);
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

test("events arrive in order, whatever stands between them", async () => {
  const seen: number[] = [];
  const { send, sendEvent, ended, writer, sent } = openStream(({ seq }) => {
    seen.push(seq);
    if (seq === 6) throw new Error("The screen is broken");
  });
  await sendEvent(5);
  await sendEvent(6);
  for (const noise of ["{", "[DONE]", "{}", '{"json":{"type":"heartbeat"}}']) await send(noise);
  await sendEvent(7);
  await writer.close();
  await ended;
  expect(seen).toEqual([5, 6, 7]);
  expect(sent[0]).toMatchObject({
    url: "https://agents.example/rpc/threads/subscribe",
    body: { json: { botId: "b", cursor: 4 } },
  });
});

test("a stream that speaks shows that the server is there, but not at every word", async () => {
  vi.useFakeTimers();
  const { send, controller, ended } = openStream(() => {});
  async function speakAfter(wait: number) {
    await vi.advanceTimersByTimeAsync(wait);
    noteServerReachable(false); // another call had no answer
    await send("[DONE]");
    await vi.advanceTimersByTimeAsync(0);
    return isServerReachable();
  }
  expect([await speakAfter(10), await speakAfter(10), await speakAfter(5000)]).toEqual([
    true,
    false,
    true,
  ]);
  controller.abort();
  await ended;
});

test("events for someone who has left are dropped", async () => {
  const onEvent = vi.fn<(event: ProductEvent) => void>();
  const { sendEvent, ended, writer } = openStream(onEvent);
  await sendEvent(5);
  await vi.waitFor(() => expect(onEvent).toHaveBeenCalledOnce());
  await clearSessionToken();
  await sendEvent(6);
  await writer.close();
  await ended;
  expect(onEvent).toHaveBeenCalledOnce();
});

test("a silent stream ends, one with heartbeats doesn't", async () => {
  vi.useFakeTimers();
  const { send, ended, sent } = openStream(() => {});
  const isOver = vi.fn<() => void>();
  void ended.then(isOver);
  await vi.advanceTimersByTimeAsync(IDLE_TIMEOUT_MS - 1);
  void send('{"json":{"type":"heartbeat"}}');
  await vi.advanceTimersByTimeAsync(IDLE_TIMEOUT_MS - 1);
  expect(isOver).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(isOver).toHaveBeenCalledOnce();
  expect(sent[0]?.signal?.aborted).toBe(true);
});

test("a server that never answers is given up", async () => {
  vi.useFakeTimers();
  answerRequests(noAnswer);
  const { signal } = new AbortController();
  const ended = subscribeThread({ botId: "b" }, 0, () => {}, signal).catch(() => "given up");
  await vi.advanceTimersByTimeAsync(IDLE_TIMEOUT_MS);
  expect(await ended).toBe("given up");
});

test("leaving ends a stream without a failure, but not a request", async () => {
  const onEvent = vi.fn<(event: ProductEvent) => void>();
  const open = openStream(onEvent);
  await open.sendEvent(5);
  await vi.waitFor(() => expect(onEvent).toHaveBeenCalledOnce());
  open.controller.abort();
  await expect(open.ended).resolves.toBeUndefined();

  answerRequests(noAnswer);
  const controller = new AbortController();
  const waiting = subscribeThread({ groupId: "g" }, -1, () => {}, controller.signal);
  controller.abort(new Error("Closed"));
  await expect(waiting).rejects.toThrow("Closed");
  expect(isServerReachable()).toBe(true);
});

test.for([
  [401, true],
  [503, false],
] as const)("a stream refused with %s leaves the session alone", async ([status, reachable]) => {
  answerRequests(() => new Response("no", { status, headers: { "retry-after": "2" } }));
  const { signal } = new AbortController();
  await expect(subscribeThread({ botId: "b" }, 0, () => {}, signal)).rejects.toMatchObject({
    message: `rpc threads/subscribe failed (${status})`,
    status,
    retryAfterMs: 2000,
  });
  expect(await loadSessionToken()).toBe("mine");
  expect(isServerReachable()).toBe(reachable);
});

test("a connection that breaks is a failure", async () => {
  const { writer, ended } = openStream(() => {});
  void writer.abort(new TypeError("network error"));
  await expect(ended).rejects.toThrow("network error");
  expect(isServerReachable()).toBe(false);
});

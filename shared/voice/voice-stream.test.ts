/*
 * Runs connectVoiceStream against a hand-made socket, with fake timers in place of real waiting.
 * Server frames and socket events are fed in through `happen`, and the tests then compare what was
 * sent, which errors came out and whether the socket was closed. The last test covers the playback
 * side: when a response counts as played to its end.
 */
import { beforeEach, expect, test, vi } from "vitest";
import type { VoiceStreamEvent } from "#contract/models/voice-stream.ts";
import { createVoicePlayback } from "./voice-playback.ts";
import { connectVoiceStream } from "./voice-stream.ts";

// Vitest runs the returned function after each test, so real timers are back even when one fails.
beforeEach(() => {
  vi.useFakeTimers();
  return () => vi.useRealTimers();
});

function connect(signal = new AbortController().signal) {
  // Holds one listener for each type, which is enough since the stream registers one for each of
  // its four.
  const listeners = new Map<string, (event: { data: unknown }) => void>();
  const events: VoiceStreamEvent[] = [];
  const socket = {
    bufferedAmount: 0,
    isClosed: false,
    sent: [] as string[],
    // Keeps just the type of each frame, so a test can compare the order of sending at a glance.
    send: (text: string) => void socket.sent.push(JSON.parse(text).type),
    close: () => void (socket.isClosed = true),
    addEventListener: (type: string, listener: (event: { data: unknown }) => void) =>
      void listeners.set(type, listener),
  };
  const onEvent = (event: VoiceStreamEvent) => void events.push(event);
  const stream = connectVoiceStream({
    url: "",
    ticket: "",
    signal,
    socketFactory: () => socket,
    onEvent,
  });
  const happen = (type: string, data?: object) =>
    listeners.get(type)?.({ data: JSON.stringify(data) });
  // The empty array makes flatMap drop every event that isn't an error.
  const errors = () => events.flatMap((event) => (event.type === "error" ? event.message : []));
  return { stream, socket, happen, errors, ready: () => happen("message", { type: "ready" }) };
}

test("nothing but the ticket goes out before the server is ready", () => {
  const { stream, socket, happen, ready, errors } = connect();
  happen("open");
  stream.appendBase64("AAAA");
  ready();
  // Exactly the longest chunk allowed: 44,000 isn't above the limit, while 44,001 ends the stream
  // in the table below.
  stream.appendBase64("A".repeat(44_000));
  vi.runAllTimers();
  expect([socket.sent, errors()]).toEqual([["authenticate", "audio"], []]);
});

// Each cause is followed by the socket's own "close", which would report a lost connection if the
// stream weren't closed already. In the row that is merely ready, that report is the expected
// error.
test.each<[string[], (call: ReturnType<typeof connect>) => unknown]>([
  [["语音连接超时"], () => vi.advanceTimersByTime(20_000)],
  [["无法连接语音服务"], ({ happen }) => happen("error")],
  [["语音连接已断开"], ({ ready }) => ready()],
  [["语音响应无效"], ({ happen }) => happen("message", { type: "new" })],
  [["语音网络连接过慢"], ({ ready, stream }) => [ready(), stream.appendBase64("A".repeat(44_001))]],
  [
    ["语音网络连接过慢"],
    ({ ready, stream, socket }) => [
      ready(),
      (socket.bufferedAmount = 2e6),
      stream.append(Uint8Array.of(1)),
    ],
  ],
  [["Busy"], ({ happen }) => happen("message", { type: "error", message: "Busy" })],
  [[], ({ happen }) => happen("message", { type: "done" })],
])("a stream ends with %j and no second error", (expected, cause) => {
  const call = connect();
  cause(call);
  call.happen("close");
  expect([call.errors(), call.socket.isClosed, vi.getTimerCount()]).toEqual([expected, true, 0]);
});

test("a phone's stream ends when ten seconds of speech are unconfirmed", () => {
  const { stream, socket, happen, errors } = connect();
  // Without bufferedAmount the unsent bytes count as 0, so just the unconfirmed lengths can end
  // this stream.
  Object.assign(socket, { bufferedAmount: undefined });
  happen("message", { type: "ready", inputAcknowledgements: true });
  for (let seq = 1; seq <= 20; seq += 1) {
    stream.appendBase64("A".repeat(44_000), seq);
    // Chunks 1 to 10 are confirmed and 11 to 20 aren't: 10 × 44,000 = 440,000 waiting, which is
    // the limit and still allowed. Four more characters make 440,004, and the stream fails.
    if (seq <= 10) happen("message", { type: "inputAck", captureSeq: seq });
  }
  expect(errors()).toEqual([]);
  stream.appendBase64("AAAA", 21);
  expect(errors()).toEqual(["语音网络连接过慢"]);
});

test("a stream that was aborted before it began says nothing", () => {
  const { socket, happen, errors } = connect(AbortSignal.abort());
  happen("open");
  happen("close");
  expect([socket.isClosed, socket.sent, errors()]).toEqual([true, [], []]);
});

// An "end" with nothing enqueued is acknowledged at once, otherwise it waits for "played".
// Repeated steps mustn't acknowledge twice, and an interrupted response isn't acknowledged.
test.each([
  [["end"], 1],
  [["enqueue", "end"], 0],
  [["enqueue", "played", "end", "end", "played"], 1],
  [["enqueue", "interrupt", "end", "played"], 0],
] as const)("a response after %j is acknowledged %i times", (steps, times) => {
  const acknowledged: string[] = [];
  const playback = createVoicePlayback((id) => acknowledged.push(id));
  for (const step of steps) playback[step]("r");
  expect(acknowledged).toHaveLength(times);
});

/*
 * Drives a whole realtime call against a scripted audio module and a fake WebSocket, both of which
 * write to one shared log, so a test can check the order of steps across the two. Server events go
 * in through the socket, microphone and speaker events through the captured listeners, and the
 * reported states are collected beside the log. The cases cover a full call, a hang-up before the
 * ticket, a hang-up while the microphone opens, and failures from each side.
 */
import { expect, test, vi } from "vitest";
import type { VoiceStreamEvent } from "#contract/models/voice-stream.ts";
import type { VoiceAudio } from "#platform/media/voice-audio.ts";
import { abortableDelay } from "#shared/net/cancellation.ts";
import {
  type PlatformCallState,
  type PlatformSessionOptions,
  startPlatformVoiceSession,
} from "./session.ts";

/**
 * Gives the session's queued promise chains a turn to run before a test looks at the log.
 */
const settle = () => abortableDelay(0);

/** A call whose audio module and socket write down what they are asked. */
async function scriptedCall(
  overrides: Partial<PlatformSessionOptions> = {},
  start = async () => {},
) {
  const log: string[] = [];
  const states: PlatformCallState[] = [];
  const listeners = new Map<string, (event: never) => void>();
  const socket = Object.assign(new EventTarget(), {
    bufferedAmount: 0,
    send: (text: string) => log.push(`> ${JSON.parse(text).type}`),
    close: () => log.push("> closed"),
  });
  // The session makes its own id, so the script learns it from the first audio command. Until
  // `start` has run, `device` would send an empty id and the event would be dropped.
  let sessionId = "";
  const note = (name: string) => async (id: string) => {
    sessionId = id;
    log.push(name);
  };
  const audio: VoiceAudio = {
    start: (id) => note("start")(id).then(start),
    stop: note("stop"),
    play: note("play"),
    finishResponse: note("finish"),
    interrupt: note("interrupt"),
    ackCapture: note("ack"),
    setMuted: note("mute"),
    addListener(name, listener) {
      listeners.set(name, listener);
      return { remove: () => listeners.delete(name) };
    },
  };
  // It has to be a `function`: an arrow can't be called with `new`, and an object returned from a
  // constructor takes the place of the new instance.
  vi.stubGlobal("WebSocket", function () {
    return socket;
  });
  const session = startPlatformVoiceSession(
    {
      audio,
      claim: async () => () => log.push("release"),
      prepare: async () => {},
      prelude: async () => {},
      ticket: async () => ({ url: "", ticket: "" }),
      check() {},
      ...overrides,
    },
    (state) => states.push(state),
    () => {},
  );
  await settle();
  return {
    session,
    log,
    states,
    socket,
    async server(...events: VoiceStreamEvent[]) {
      for (const event of events)
        socket.dispatchEvent(new MessageEvent("message", { data: JSON.stringify(event) }));
      await settle();
    },
    // The event is spread last, so a test can put another `sessionId` over the real one.
    device: (name: string, event: object) =>
      Reflect.apply(listeners.get(name)!, undefined, [{ sessionId, ...event }]),
  };
}

const ready = { type: "ready", inputAcknowledgements: true } as const;
const response = (responseId: string): VoiceStreamEvent[] => [
  { type: "audio", responseId, audio: "AAAA" },
  { type: "responseEnd", responseId },
];

test("sound goes both ways, and only what was heard to its end is acknowledged", async () => {
  const { session, log, states, server, device } = await scriptedCall();
  // Muting before the call is connected does nothing, which is why no "mute" is expected in the
  // log.
  session.mute(true);
  // The second `ready` must not open the microphone again: the log holds one "start".
  await server(ready, ready);
  device("audio", { seq: 1, audio: "AAAA" });
  device("audio", { seq: 2, audio: "AAAA", sessionId: "another" });
  // Only capture 1 was taken from this session, so of the acknowledgements 1, 1, 2 just the first
  // reaches the audio module.
  await server(
    ...[1, 1, 2].map((captureSeq) => ({ type: "inputAck" as const, captureSeq })),
    ...response("a"),
  );
  device("playbackDone", { responseId: "a" });
  // Response b is interrupted before the device reports its end, so no second "> playbackDone"
  // follows.
  await server(...response("b"), { type: "interrupt", responseId: "b" });
  device("playbackDone", { responseId: "b" });
  await server({ type: "done" });
  expect(log.join(", ")).toBe(
    "start, > audio, ack, play, finish, > playbackDone, play, finish, interrupt, > closed, stop, release",
  );
  expect(states.map(({ phase, error }) => error ?? phase)).toEqual([
    "ringing",
    "connecting",
    "connected",
    "ended",
  ]);
});

test("hanging up while it rings asks for no ticket", async () => {
  const { session, log, states } = await scriptedCall({
    prelude: (signal) => abortableDelay(60_000, signal),
  });
  // Both calls share one closing, so "stop" and "release" appear once.
  await Promise.all([session.close(), session.close()]);
  expect([log, states.map(({ phase }) => phase)]).toEqual([
    ["stop", "release"],
    ["ringing", "ended"],
  ]);
});

test("a microphone that is still opening is closed once it is open", async () => {
  const opening = Promise.withResolvers<void>();
  const { session, log, server } = await scriptedCall({}, () => opening.promise);
  await server(ready);
  const closing = session.close();
  await settle();
  // Closing waits for the pending `start`; a "stop" sent now could be overtaken by the microphone
  // opening.
  expect(log).not.toContain("stop");
  opening.resolve();
  await closing;
  expect([log.slice(-2), session.phase()]).toEqual([["stop", "release"], "ended"]);
});

test.each<[string, (call: Awaited<ReturnType<typeof scriptedCall>>) => unknown]>([
  ["请更新服务器后使用手机实时通话", ({ server }) => server({ type: "ready" })],
  ["Busy", ({ server }) => server({ type: "error", message: "Busy" })],
  ["语音连接已断开", ({ socket }) => socket.dispatchEvent(new Event("close"))],
  [
    "实时通话失败",
    ({ server, device }) => server(ready).then(() => device("error", { message: "" })),
  ],
])("a failure ends the call with %s", async (error, cause) => {
  const call = await scriptedCall();
  await cause(call);
  await settle();
  expect([call.states.at(-1), call.log.slice(-3)]).toEqual([
    { phase: "ended", error },
    ["> closed", "stop", "release"],
  ]);
});

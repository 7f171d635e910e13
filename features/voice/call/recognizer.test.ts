import { beforeEach, expect, test, vi } from "vitest";
import type { RecognitionHandlers } from "#platform/media/speech-recognition.ts";
import { createListeners } from "#shared/state/listeners.ts";
import { listen, setSpeechRecognizer, stop, stopAndWait } from "./recognizer.ts";

const events = createListeners<[(handlers: Partial<RecognitionHandlers>) => void]>();
const engine = {
  started: () => events.notify((to) => to.start?.()),
  ended() {
    isRunning = false;
    events.notify((to) => to.end?.());
  },
  failed: (code: string) => events.notify((to) => to.error?.(code)),
  heard: (text: string, isFinal = false) => events.notify((to) => to.result?.(text, isFinal)),
};
let log: string[];
let refusesStart: boolean;
let isRunning: boolean;

beforeEach(() => {
  vi.useFakeTimers({ now: 0 });
  log = [];
  refusesStart = false;
  isRunning = false;
  setSpeechRecognizer({
    isAvailable: () => true,
    requestPermission: async () => true,
    start() {
      if (refusesStart) throw new Error("busy");
      log.push(`start ${Date.now()}`);
      isRunning = true;
    },
    abort() {
      log.push("abort");
      if (!isRunning) engine.ended(); // else the test says when
    },
    subscribe: (handlers) => events.subscribe((tell) => tell(handlers)),
  });
  return () => {
    stop();
    vi.useRealTimers();
  };
});

const hear = () =>
  listen({ onFinal: (text) => log.push(`final ${text}`), onGiveUp: (reason) => log.push(reason) });

test("words from before and after a restart make one utterance", async () => {
  await hear();
  engine.heard("what", true);
  engine.heard("is  the");
  engine.ended();
  vi.advanceTimersByTime(250);
  engine.started();
  engine.heard("time");
  vi.advanceTimersByTime(1200);
  expect(log).toEqual(["start 0", "start 250", "abort", "final what is the time"]);
});

test("a short word survives the empty result that ends it", async () => {
  await hear();
  engine.heard("yes");
  engine.heard("", true);
  vi.advanceTimersByTime(1200);
  expect(log.at(-1)).toBe("final yes");
});

test.each([
  ["no-speech", "idle"],
  ["network", "failed"],
])(
  "six ends after %s give up as %s, and the next listening starts at once",
  async (code, reason) => {
    await hear();
    for (let end = 0; end < 6; end += 1) {
      engine.failed(code);
      engine.ended();
      vi.runOnlyPendingTimers();
    }
    await hear();
    expect(log).toEqual([
      ...[0, 250, 750, 1750, 3750, 5750].map((at) => `start ${at}`),
      "abort",
      reason,
      "start 5750",
    ]);
  },
);

test("a stop between two runs and a failed start free the microphone too", async () => {
  await hear();
  engine.ended();
  refusesStart = true;
  await hear();
  await stopAndWait();
  expect([log, vi.getTimerCount()]).toEqual([["start 0", "abort", "abort", "failed"], 0]);
});

test("a stop ends a run that has begun before the one before it reported its end", async () => {
  await hear();
  events.notify((to) => to.end?.());
  stop();
  expect(log).toEqual(["start 0", "abort"]);
  engine.ended();
});

test("a fatal error still delivers what was heard", async () => {
  await hear();
  engine.heard("hello");
  engine.failed("not-allowed");
  expect(log.at(-1)).toBe("final hello");
});

test("an engine that is starting is aborted once it has started, and blocks until it ends", async () => {
  await hear();
  stop();
  expect(log).toEqual(["start 0"]);
  engine.started();
  vi.advanceTimersByTime(2000);
  await expect(hear()).rejects.toThrow("The microphone is still in use. Try again.");
  engine.ended();
  await Promise.all([hear(), hear()]);
  expect(log).toEqual(["start 0", "abort", "start 2000"]);
});

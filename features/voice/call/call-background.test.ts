/*
 * Tests the order and the retries of the phone's call service, with a fake service that logs its
 * starts and stops and fake timers that skip the waits.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { device } from "../device.fixture.ts";
import {
  keepStartingBackground,
  startCallBackground,
  stopCallBackground,
} from "./call-background.ts";

/**
 * Hoisted because the mock factories run before this module's own constants exist.
 */
const native = vi.hoisted(() => ({ log: new Array<string>(), answer: Promise.resolve(true) }));

vi.mock("#platform/media/microphone.ts", () => import("../device.fixture.ts"));
vi.mock("#platform/runtime/native-modules.ts", () => ({
  notificationService: () => ({
    startCall() {
      native.log.push("start");
      return native.answer;
    },
    stopCall: async () => native.log.push("stop"),
  }),
}));

beforeEach(() => {
  // Changes the fields in place, since the mocked service holds on to this very object.
  Object.assign(native, { log: [], answer: Promise.resolve(true) });
  vi.useFakeTimers();
  return () => vi.useRealTimers();
});

test("a stop waits behind a start that never answers, for five seconds", async () => {
  native.answer = new Promise(() => {});
  const starting = startCallBackground("Ada");
  void stopCallBackground();
  await vi.advanceTimersByTimeAsync(4999);
  expect(native.log).toEqual(["start"]);
  await vi.advanceTimersByTimeAsync(1);
  expect([await starting, native.log]).toEqual([false, ["start", "stop"]]);
});

test("the service starts once the microphone is allowed", async () => {
  device.allowsMicrophone = false;
  const starting = keepStartingBackground("Ada", new AbortController().signal);
  // Checks fall at 0, 3, 6 and 9 seconds and find no permission. The next one, at 12, lies within
  // the following three seconds and starts the service once.
  await vi.advanceTimersByTimeAsync(10_000);
  device.allowsMicrophone = true;
  await vi.advanceTimersByTimeAsync(3000);
  expect([await starting, native.log]).toEqual([true, ["start"]]);
});

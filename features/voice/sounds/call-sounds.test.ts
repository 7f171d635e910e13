/*
 * Checks the choice of waiting patterns, and the cues and waiting sound on fake players and fake
 * timers. Players, runs and fades live in module state, so each test ends with a release. `pass`
 * moves the clock and lets pending promises settle, which has to happen before `playing` shows a
 * new player.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { device, playing } from "../device.fixture.ts";
import { saveCallSoundsEnabled } from "../preferences.ts";
import {
  playCallCue,
  preloadWaitSound,
  releaseWaitSound,
  startWaitSound,
  stopWaitSound,
} from "./call-sounds.ts";
import { nextWaitUnit } from "./wait-units.ts";

vi.mock("#platform/media/audio-player.ts", () => import("../device.fixture.ts"));

beforeEach(async () => {
  await saveCallSoundsEnabled(true);
  vi.useFakeTimers();
  return () => {
    releaseWaitSound();
    vi.useRealTimers();
  };
});

const pass = (milliseconds = 0) => vi.advanceTimersByTimeAsync(milliseconds);

// The draw serves tone and pattern alike. After 3, a draw of 0.25 gives 1 + floor(0.25 × 9) = 3,
// which moves up to 4 to skip the previous one.
test.each([
  [10, 0.99, 9],
  [3, 0.25, 4],
  [0, 0.99, 10],
])("after pattern %i a draw of %f gives %i", (previous, draw, pattern) => {
  expect(nextWaitUnit(previous, () => draw).pattern).toBe(pattern);
});

test("a cue that never reports its end is over after 1.6 seconds, and none plays when they are off", async () => {
  const cue = playCallCue("start");
  await pass(1599);
  expect(playing()).toHaveLength(1);
  await pass(1);
  await cue;
  await saveCallSoundsEnabled(false);
  await playCallCue("end");
  expect(device.players.size).toBe(0);
});

test("the waiting sound goes from unit to unit, and fades out", async () => {
  const run = startWaitSound();
  await pass();
  const first = playing()[0];
  first?.finish();
  await pass();
  const [second] = playing();
  expect(second?.source).not.toBe(first?.source);
  stopWaitSound();
  // Three of six fade steps of 25 ms: 1 - 3/6 = 0.5.
  await pass(75);
  expect([second?.isPlaying, second?.volume]).toEqual([true, 0.5]);
  await pass(75);
  await run;
  expect([playing(), second?.volume, vi.getTimerCount()]).toEqual([[], 1, 0]);
});

test("a release leaves no player, also of what was only about to play", async () => {
  const sounding = [playCallCue("start"), preloadWaitSound(), startWaitSound()];
  await pass();
  // These still wait for their preference when the release comes.
  const late = [playCallCue("end"), preloadWaitSound(), startWaitSound()];
  releaseWaitSound();
  await Promise.all([...sounding, ...late]);
  expect([device.players.size, vi.getTimerCount()]).toEqual([0, 0]);
});

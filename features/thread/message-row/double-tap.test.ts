/*
 * Feeds hand-made points with made-up times to the detector, so no case waits for a real clock.
 * The table plays a row of taps on one detector and compares what each release answers. The last
 * test mixes in movement and cancelling, where each step builds on what the steps before it left
 * behind.
 */
import { expect, test } from "vitest";
import { createDoubleTapDetector } from "./double-tap.ts";

/** When the finger comes down, for how long, and how far right it stands. */
type Tap = [at: number, held: number, x?: number];

// The pause counts from the release of one tap to the next touch: 330 - 50 = 280 is within 300,
// 370 - 50 = 320 is not.
test.each<[string, Tap[], boolean[]]>([
  [
    "two taps, 280 ms apart",
    [
      [0, 50],
      [330, 50],
    ],
    [false, true],
  ],
  [
    "320 ms apart",
    [
      [0, 50],
      [370, 50],
    ],
    [false, false],
  ],
  [
    "held too long",
    [
      [0, 50],
      [100, 260],
    ],
    [false, false],
  ],
  [
    "at another place",
    [
      [0, 50],
      [100, 50, 41],
    ],
    [false, false],
  ],
  [
    "a third tap begins a new pair",
    [
      [0, 50],
      [100, 50],
      [200, 50],
      [300, 50],
    ],
    [false, true, false, true],
  ],
])("%s", (_name, taps, expected) => {
  const detector = createDoubleTapDetector();
  const found = taps.map(([at, held, x = 0]) => {
    detector.start({ x, y: 0, time: at });
    return detector.end({ x, y: 0, time: at + held });
  });
  expect(found).toEqual(expected);
});

test("a finger that scrolls or loses its touch taps nothing", () => {
  const detector = createDoubleTapDetector();
  const tap = (time: number) => {
    detector.start({ x: 0, y: 0, time });
    return detector.end({ x: 0, y: 0, time });
  };
  tap(0);
  detector.start({ x: 0, y: 0, time: 50 });
  expect(detector.move({ x: 0, y: 10, time: 60 })).toBe(false);
  // A move of 10 still belongs to a tap. At 11 the detector also forgets the tap at 0, so the one
  // at 100 is a first tap.
  expect(detector.move({ x: 0, y: 11, time: 70 })).toBe(true);
  expect(detector.end({ x: 0, y: 0, time: 80 })).toBe(false);
  expect(tap(100)).toBe(false);
  detector.cancel();
  expect(tap(150)).toBe(false);
  // The tap at 100 was dropped by the cancelling, so 150 begins the pair that 200 completes.
  expect(tap(200)).toBe(true);
});

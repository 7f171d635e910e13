/*
 * Samples the dot animations at moments where their waves peak or rest.
 */
import { expect, test } from "vitest";
import { avatarPhotoDot, avatarThinkingDot } from "./dots.ts";

test("three dots breathe one after the other, and rest between flashes while a bot writes", () => {
  // The peak comes at half the period of 2200 ms, and each slot lags by a fifth of it, 440 ms.
  const working = ([0, 1, 2] as const).map((slot) =>
    avatarPhotoDot(slot, 1100 + slot * 440, false),
  );
  for (const opacity of working) expect(opacity).toBeCloseTo(0.85);
  expect([0, 300, 800].map((ms) => avatarPhotoDot(0, ms, true))).toEqual([0.3, 1, 0.3]);
});

/**
 * At 0.27 seconds the first dot is halfway through its rise of 0.54 and largest, 8 + 3, while the
 * others are at rest.
 */
const dots = (morph: number) =>
  ([0, 1, 2] as const).map((slot) => avatarThinkingDot(slot, 0.27, morph));

test("thinking dots come out of the middle, and rise one after the other", () => {
  expect(dots(0).map(({ opacity }) => opacity)).toEqual([0, 0, 0]);
  expect(dots(1).map(({ x }) => x)).toEqual([-34, 0, 34]);
  expect(dots(1).map(({ radius }) => radius)).toEqual([11, 8, 8]);
});

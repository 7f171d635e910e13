import { expect, test } from "vitest";
import { avatarPhotoDot } from "./dots.ts";

test("three dots breathe one after the other, and rest between flashes while a bot writes", () => {
  const working = ([0, 1, 2] as const).map((slot) =>
    avatarPhotoDot(slot, 1100 + slot * 440, false),
  );
  for (const opacity of working) expect(opacity).toBeCloseTo(0.85);
  expect([0, 300, 800].map((ms) => avatarPhotoDot(0, ms, true))).toEqual([0.3, 1, 0.3]);
});

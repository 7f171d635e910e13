import { expect, test, vi } from "vitest";
import { threadRefreshDelayMs } from "./refresh-timer.ts";

vi.mock("expo-router", () => ({}));

test.each([
  ["running", true, true, 750],
  ["waiting_input", false, true, 5000],
  ["running", true, false, 30_000],
  ["leased", false, false, 10_000],
  ["waiting_takeover", true, false, 60_000],
  [undefined, false, false, 60_000],
] as const)("%s, live %s, read only %s: %i ms", (status, liveSubscribed, readOnly, delay) => {
  expect(threadRefreshDelayMs(status, { liveSubscribed, readOnly })).toBe(delay);
});

import { expect, test, vi } from "vitest";
import { noteServerTime, serverNow } from "./server-clock.ts";

const NOON = Date.UTC(2026, 0, 1, 12);

test.each([
  ["an hour fast", "Thu, 01 Jan 2026 11:00:00 GMT", NOON - 3_600_000],
  ["a day slow", "Fri, 02 Jan 2026 12:00:00 GMT", NOON + 86_400_000],
  ["right, and the reply slow", "Thu, 01 Jan 2026 11:59:40 GMT", NOON],
])("at noon on a clock that is %s", (_, date, time) => {
  vi.useFakeTimers({ now: NOON });
  noteServerTime(new Response(null, { headers: { date } }));
  expect(serverNow()).toBe(time);
  vi.useRealTimers();
});

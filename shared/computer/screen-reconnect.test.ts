/*
 * Checks the address of a probe, the limit on automatic reconnects and the loop that waits for a
 * lost page. Fake timers start the clock at 0, so the waits take no real time and a test can
 * compare the exact millisecond at which one ends.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { createScreenReconnects, screenProbeUrl, waitForScreenPage } from "./screen-reconnect.ts";

beforeEach(() => void vi.useFakeTimers({ now: 0 }));
afterEach(() => void vi.useRealTimers());

test("a probe is marked in the query, before the fragment", () => {
  expect(screenProbeUrl("/page?a=1#b#c")).toBe("/page?a=1&tovela_probe=1#b#c");
  expect(screenProbeUrl("/page#a?b")).toBe("/page?tovela_probe=1#a?b");
  expect(screenProbeUrl("/page")).toBe("/page?tovela_probe=1");
});

test("only a page that was connected reconnects, once in 30 seconds", () => {
  const screens = createScreenReconnects();
  const dropAt = (now: number, key = "ada") => {
    screens.for(key).report("connected", now);
    return screens.for(key).report("disconnected", now);
  };
  expect(screens.for("ada").report("failed", 0)).toBe("error");
  expect([dropAt(0), dropAt(10_000), dropAt(10_000, "bob"), dropAt(31_000)]).toEqual([
    "reconnect",
    "error",
    "reconnect",
    "reconnect",
  ]);
  // The last reconnect was at 31,000, so 59 seconds have passed and the limit no longer applies.
  // The error comes from `loaded`, which forgets the connection.
  screens.for("ada").report("connected", 90_000);
  screens.for("ada").loaded();
  expect(screens.for("ada").report("failed", 90_000)).toBe("error");
});

// In the first row the probes run at 0, 1000, 2000 and 3000, and neither a missing answer nor a
// throw ends the wait. A steady 502 ends at 14,000, when no more than one pause is left before
// 15,000.
test.each([
  [[503, null, "throws", 200], undefined, "ready", 3000],
  [[404], undefined, "refused", 0],
  [[0], undefined, "refused", 0],
  [[502], undefined, "timeout", 14_000],
  [["hangs"], undefined, "timeout", 15_000],
  [["hangs"], 300, "cancelled", 300],
  [[503], 1500, "cancelled", 1500],
] as const)("a page that answers %j, left at %s, is %s at %i", async (answers, leave, end, at) => {
  const caller = new AbortController();
  if (leave !== undefined) setTimeout(() => caller.abort(), leave);
  let probes = 0;
  const probe = async () => {
    const answer = answers[Math.min(probes++, answers.length - 1)] ?? null;
    if (answer === "throws") throw new Error("Offline");
    return answer === "hangs" ? new Promise<null>(() => {}) : answer;
  };
  const wait = waitForScreenPage(probe, { signal: caller.signal });
  await vi.runAllTimersAsync();
  // A timer that was left behind would have moved the clock further.
  expect([await wait, Date.now()]).toEqual([end, at]);
});

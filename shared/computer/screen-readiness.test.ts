/*
 * Checks three helpers for a computer's screen: reading the expiry out of its address, deciding
 * whether a takeover may accept keys, and limiting a request by time and by its caller's signal.
 */
import { expect, test } from "vitest";
import {
  interactiveScreenReady,
  readScreenWithin,
  screenCapabilityExpiresAt,
} from "./screen-readiness.ts";

// The expiry is the number before the dot, after "view" or "armed". A control path, a 17-digit
// number, a different leading path and an address that can't be parsed all give null.
test.each([
  ["/novnc/session/view/1700000000000.abc/vnc.html?a=1#b", 1_700_000_000_000],
  ["https://example.com/novnc/session/armed/5.x", 5],
  ["/novnc/session/control/1700000000000/vnc.html", null],
  ["/novnc/session/view/99999999999999999.x", null],
  ["/other/novnc/session/view/5.x", null],
  ["https://", null],
])("%s expires at %s", (url, expiry) => {
  expect(screenCapabilityExpiresAt(url)).toBe(expiry);
});

/**
 * With the values below this is a takeover that is ready at 1999, one millisecond before control
 * expires. Each case changes what should make it fail.
 */
const computer = {
  botId: "ada",
  state: "running",
  controlHolder: "user",
  controlBotId: "ada",
  controlSessionId: "one",
  controlExpiresAt: new Date(2000).toISOString(),
} as const;
const connection = { botId: "ada", mode: "control", controlSessionId: "one" } as const;
const page = { connected: true, currentFrame: true, currentEpoch: true, reportedMode: "control" };

// At 2000 control has already expired. Two session ids that are both null are equal, yet they
// don't count as a shared session.
test.each([
  [{}, true],
  [{ now: 2000 }, false],
  [{ reportedMode: "view" }, false],
  [{ currentEpoch: false }, false],
  [{ connection: null }, false],
  [{ connection: { ...connection, botId: "bob" } }, false],
  [{ connection: { ...connection, controlSessionId: "two" } }, false],
  [{ computer: { ...computer, controlExpiresAt: null } }, false],
  [
    {
      computer: { ...computer, controlSessionId: null },
      connection: { ...connection, controlSessionId: null },
    },
    false,
  ],
])("a takeover with %j takes keys: %s", (change, ready) => {
  expect(interactiveScreenReady({ computer, connection, ...page, now: 1999, ...change })).toBe(
    ready,
  );
});

test("a request for the screen ends with its answer, its time or its caller", async () => {
  const signals: AbortSignal[] = [];
  // Never settles and keeps its signal, so only the time-out or the caller can end the request.
  const hang = (signal: AbortSignal) => new Promise(() => signals.push(signal));
  expect(await readScreenWithin(async () => "url", 60_000)).toBe("url");
  await expect(readScreenWithin(hang, 1)).rejects.toThrow("Screen request timed out");
  const caller = new AbortController();
  const request = readScreenWithin(hang, 60_000, caller.signal);
  caller.abort();
  await expect(request).rejects.toThrow("Screen request cancelled");
  await expect(readScreenWithin(hang, 1, caller.signal)).rejects.toThrow("request cancelled");
  // Two entries for three calls: the request whose caller had already aborted was never started,
  // and both started ones were told to stop.
  expect(signals.map(({ aborted }) => aborted)).toEqual([true, true]);
});

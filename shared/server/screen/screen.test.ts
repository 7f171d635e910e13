/*
 * Covers who may take or release a screen, and when a lost or ageing one is fetched again. The
 * renewal cases pass 0 as the present time, so each expected minute is also the length of the
 * wait.
 */
import { expect, test } from "vitest";
import { canReleaseScreenLease, canTakeScreenLease, parseScreenLeaseId } from "./screen-leases.ts";
import { classifyScreenRefetch, screenRecoveryDelayMs, screenRenewAt } from "./screen-recovery.ts";

// The last colon divides owner and fence. An empty fence reads as 0; where the rest is no whole
// number from 0 up, the entire id becomes the owner.
test.each([
  ["run:a:12", "run:a", 12],
  ["a:", "a", 0],
  [":3", ":3", 0],
  ["a:-1", "a:-1", 0],
  ["a:1.5", "a:1.5", 0],
  ["a:0x1", "a:0x1", 0],
])("the lease %s is %s's with the fence %i", (id, ownerId, fence) => {
  expect(parseScreenLeaseId(id)).toEqual({ ownerId, fence });
});

// Another owner can take the screen with a higher fence but can't release it. An empty id takes
// nothing, yet may release.
test.each([
  ["a:2", true, true],
  ["a:3", true, true],
  ["a:1", false, false],
  ["b:2", false, false],
  ["b:10", true, false],
  ["", false, true],
])("while a:2 holds the screen, %j may take it: %s, and release it: %s", (id, take, release) => {
  expect([canTakeScreenLease("a:2", id), canReleaseScreenLease("a:2", id)]).toEqual([
    take,
    release,
  ]);
});

test("a lost screen is fetched again while that can help", () => {
  expect([-3, 2.7, 10].map((attempt) => screenRecoveryDelayMs(attempt))).toEqual([500, 2000, 8000]);
  const errors = [{ status: 404, code: "COMPUTER_PAUSING" }, { status: 404 }, { status: 503 }];
  const outcomes = [
    { ok: true, url: "/a" },
    { ok: true },
    ...errors.map((error) => ({ ok: false, error })),
  ];
  expect(outcomes.map(classifyScreenRefetch)).toEqual([
    "ready",
    "stopped",
    "transient",
    "fatal",
    "transient",
  ]);
});

const minute = (count: number) => new Date(count * 60_000).toISOString();

// The number in the address is its expiry, 1800000 ms or minute 30; less the lead of 9 minutes
// that makes 21. It counts only when expiresAt is missing or unreadable, so the third row gives 60
// - 9 = 51. With no date at all, the default of 45 minutes applies.
test.each([
  [{ renewAfter: minute(20), expiresAt: minute(60) }, null, 20],
  [{ renewAfter: minute(-1) }, null, 1],
  [{ expiresAt: minute(60) }, "/novnc/session/view/1800000.a", 51],
  [{ expiresAt: minute(5) }, null, 1],
  [{ expiresAt: "soon" }, "/novnc/session/view/1800000.a", 21],
  [null, "/other", 45],
])("%j at %s is renewed in minute %i", (capability, url, due) => {
  expect(screenRenewAt(capability, url, 0)).toBe(due * 60_000);
});

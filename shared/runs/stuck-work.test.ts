/*
 * Checks when work counts as stuck and what its notices say. The tests pass in ages and the
 * current time, so the results don't depend on when they run.
 */
import { expect, test } from "vitest";
import {
  isAgedStuckWork,
  STUCK_WORK_EXPIRE_AFTER_MS,
  STUCK_WORK_NOTIFY_AFTER_MS,
  stuckWorkAction,
  stuckWorkAgeMs,
  stuckWorkReminder,
  stuckWorkStoppedNotification,
} from "./stuck-work.ts";

// Both limits are inclusive: one millisecond short of four hours is still "none". An earlier
// notice silences a second one but doesn't hold off expiry.
test.each([
  [STUCK_WORK_NOTIFY_AFTER_MS - 1, false, "none"],
  [STUCK_WORK_NOTIFY_AFTER_MS, false, "notify"],
  [STUCK_WORK_NOTIFY_AFTER_MS, true, "none"],
  [STUCK_WORK_EXPIRE_AFTER_MS, true, "expire"],
])("work of %i ms, notified %s: %s", (ageMs, alreadyNotified, action) => {
  expect(stuckWorkAction({ ageMs, alreadyNotified })).toBe(action);
});

test("only waiting work grows old, and only from a time that can be read", () => {
  const since = "2030-01-01T00:00:00Z";
  const later = Date.parse(since) + STUCK_WORK_NOTIFY_AFTER_MS;
  expect(isAgedStuckWork("queued", since, later)).toBe(true);
  expect(isAgedStuckWork("queued", since, later - 1)).toBe(false);
  expect(isAgedStuckWork("running", since, later)).toBe(false);
  expect(stuckWorkAgeMs("yesterday", new Date(later))).toBe(0);
});

test("notices never show an opaque name", () => {
  // "Bot" replaces the opaque name. Running work has no reminder, yet its stop is still announced,
  // without a body.
  expect(stuckWorkReminder("queued", "__x__")?.title).toBe("Bot 仍在排队");
  expect(stuckWorkReminder("running", "Ada")).toBeUndefined();
  expect(stuckWorkStoppedNotification("running", "Ada")).toEqual({
    kind: "failure",
    title: "Ada 已停止",
  });
});

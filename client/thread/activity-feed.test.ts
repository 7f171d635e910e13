/*
 * Checks which snapshots of a thread are remembered and when a newly opened feed may start from
 * one. A snapshot is remembered first; its run shows in the bot's activity once a feed begins at a
 * cursor that the snapshot reaches. The remembered snapshots are shared by the module, so they are
 * cleared before each test.
 */
import { beforeEach, expect, test } from "vitest";
import {
  beginMobileAvatarFeed,
  mobileLogoAvatarActivity,
  newMobileAvatarSnapshotRequest,
  rememberMobileAvatarSnapshot,
  syncMobileAvatarSession,
} from "./activity-feed.ts";

type Status = "running" | "failed" | "waiting_input";

const snapshot = (botId: string, cursor: number, status: Status = "running") => ({
  threadId: `thread-${botId}`,
  botId,
  cursor,
  run: { id: "run", botId, status },
});

beforeEach(() => mobileLogoAvatarActivity.clear());

test("a feed starts from the last snapshot, unless events would be missing", () => {
  rememberMobileAvatarSnapshot(snapshot("a", 40, "failed"));
  expect(mobileLogoAvatarActivity.getActivity("a")).toBe("idle");
  // The snapshot ends at 40, so event 41 would be missing: the thread's id is given, but the state
  // isn't used.
  expect(beginMobileAvatarFeed({ botId: "a" }, 41).threadId).toBe("thread-a");
  expect(mobileLogoAvatarActivity.getActivity("a")).toBe("idle");
  beginMobileAvatarFeed({ botId: "a" }, 40);
  expect(mobileLogoAvatarActivity.getActivity("a")).toBe("error");
});

test("an answer that was overtaken doesn't count", () => {
  const [older, newer] = [newMobileAvatarSnapshotRequest(), newMobileAvatarSnapshotRequest()];
  rememberMobileAvatarSnapshot(snapshot("a", 5, "waiting_input"), newer);
  // Dropped for its older request, although its cursor is higher.
  rememberMobileAvatarSnapshot(snapshot("a", 6, "failed"), older);
  // The newest request, but cursor 4 is behind the known 5 of the same thread.
  rememberMobileAvatarSnapshot(snapshot("a", 4, "failed"));
  beginMobileAvatarFeed({ botId: "a" }, 0);
  expect(mobileLogoAvatarActivity.getActivity("a")).toBe("waiting");
});

const isKnown = (botId: string) => beginMobileAvatarFeed({ botId }, 0).threadId !== undefined;

test("a hundred chats are remembered, for one session", () => {
  for (let chat = 0; chat <= 100; chat += 1) {
    rememberMobileAvatarSnapshot(snapshot(`bot-${chat}`, 1));
    // An update keeps the place of "bot-0" in the map, so it is still the first to go when chat
    // 101 arrives.
    if (chat === 50) rememberMobileAvatarSnapshot(snapshot("bot-0", 2));
  }
  expect([isKnown("bot-0"), isKnown("bot-1")]).toEqual([false, true]);
  syncMobileAvatarSession("https://one.example", 1);
  expect(isKnown("bot-1")).toBe(false);
  rememberMobileAvatarSnapshot(snapshot("a", 1));
  // The same server and session again, so nothing is forgotten.
  syncMobileAvatarSession("https://one.example", 1);
  expect(isKnown("a")).toBe(true);
});

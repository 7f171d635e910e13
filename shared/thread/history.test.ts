/*
 * Checks how pages of messages join a loaded thread, at its older end and in a window opened
 * further back in the history. The fixtures make messages from bare sequence numbers, and each
 * thread ends in a live message that must stay last. In the window tests newerCursor marks how far
 * the opened part is complete, and null means that no gap to the newest messages is left.
 */
import { describe, expect, test } from "vitest";
import { mergeThreadHistory, prependThreadHistoryPage, upsertMessageById } from "./history.ts";
import type { LoadedThread } from "./loaded-thread.ts";
import {
  appendNewerThreadPage,
  forwardCursor,
  forwardProbeAfterPage,
  leaveThreadWindow,
  openThreadWindow,
  threadWindowMessages,
} from "./thread-window.ts";

const message = (seq: number) => ({
  id: `m${seq}`,
  threadId: "t",
  seq,
  role: "bot" as const,
  blocks: [],
  createdAt: "",
});
/**
 * Has no sequence number, so it can't be placed by order like the others.
 */
const live = { id: "progress:a", role: "bot" as const, blocks: [] };

const thread = (seqs: number[], olderCursor: number | null = 1): LoadedThread => ({
  threadId: "t",
  olderCursor,
  run: null,
  messages: [...seqs.map(message), live],
});
const page = (seqs: number[], olderCursor: number | null = null, threadId = "t") => ({
  threadId,
  olderCursor,
  messages: seqs.map(message),
});
const ids = ({ messages }: LoadedThread) => messages.map(({ id }) => id).join(" ");

describe("pages", () => {
  test("an older one goes in front, each message once", () => {
    const grown = prependThreadHistoryPage(thread([4, 5]), page([2, 3, 4], 2));
    expect([ids(grown), grown.olderCursor]).toEqual(["m2 m3 m4 m5 progress:a", 2]);
    // With null as older cursor the thread has its beginning already, so the page is refused and
    // the same object comes back.
    const whole = thread([4], null);
    expect(prependThreadHistoryPage(whole, page([2]))).toBe(whole);
    expect(prependThreadHistoryPage(grown, page([1], null, "other"))).toBe(grown);
  });

  test("a refresh keeps what was loaded before it, when asked to", () => {
    const shown = thread([1, 2, 3, 4], 7);
    const fresh = thread([3, 4, 5], 3);
    expect(mergeThreadHistory(shown, fresh)).toBe(fresh);
    expect(ids(mergeThreadHistory(shown, fresh, true))).toBe("m1 m2 m3 m4 m5 progress:a");
    // A refresh without numbered messages leaves only the live one, yet the older cursor of 7
    // survives.
    expect(mergeThreadHistory(shown, thread([], 3), true)).toMatchObject({
      messages: [live],
      olderCursor: 7,
    });
  });

  test("a changed message stays in its place", () => {
    const [first, second] = [message(1), message(2)];
    const changed = { ...first, role: "bot" as const };
    expect(upsertMessageById([first, second], changed)[0]).toBe(changed);
    expect(upsertMessageById([first], second)).toEqual([first, second]);
  });
});

describe("a window into the history", () => {
  test("stays open while messages are missing below it", () => {
    const shown = thread([20, 21]);
    const opened = openThreadWindow(shown, page([5, 6], 5));
    // The page ends at 6 and the loaded part begins at 20, so the window is open from 6 on.
    expect(opened).toMatchObject({ newerCursor: 6, snapshot: { olderCursor: 5 } });
    expect(ids(opened.snapshot)).toBe("m5 m6 m20 m21 progress:a");
    const { messages } = opened.snapshot;
    expect(threadWindowMessages(messages, 6)).toEqual([message(5), message(6)]);

    const grown = appendNewerThreadPage(opened.snapshot, 6, page([6, 8, 9]));
    // The missing 7 doesn't hold the cursor back: within a page, numbers may have holes.
    expect(grown.newerCursor).toBe(9);
    // The last argument says that all up to 19 is covered. Message 20 follows directly, so the gap
    // closes though the page itself ends at 12.
    const joined = appendNewerThreadPage(grown.snapshot, 9, page([12]), 19);
    expect(joined.newerCursor).toBeNull();
    expect(ids(joined.snapshot)).toBe("m5 m6 m8 m9 m12 m20 m21 progress:a");
  });

  test.each([
    ["that touches the newest messages", page([18, 19])],
    ["without messages", page([])],
    ["of another thread", page([5], null, "other")],
  ])("isn't opened by a page %s", (_name, around) => {
    expect(openThreadWindow(thread([20]), around).newerCursor).toBeNull();
  });

  test("is left for the newest messages, from which the way back is open", () => {
    const { snapshot } = openThreadWindow(thread([20, 21]), page([5, 6], 5));
    // Messages up to 6 are dropped, and the older cursor becomes 20, the first one left.
    const left = leaveThreadWindow(snapshot, 6);
    expect([ids(left), left.olderCursor]).toEqual(["m20 m21 progress:a", 20]);
    // Nothing numbered is left above 21, so the cursor is set one past it, which keeps 21 itself
    // within reach.
    expect(leaveThreadWindow(snapshot, 21).olderCursor).toBe(22);
  });

  test.each([
    [10, [11, 13, 20], 14, 13],
    [10, [11, 13, 20], 19, null],
    [10, [11, 12, 14], null, 12],
    [30, [11, 12], null, null],
    [10, [2 ** 52], 2 ** 52 - 2, 10],
    [10, [2 ** 52], 2 ** 52 - 1, null],
  ])("from %i over %j, covered to %s: complete to %s", (cursor, seqs, coverage, expected) => {
    // Covered to 14, the messages 11 and 13 are complete but 20 is not next, which gives 13;
    // covered to 19, it is next, which gives null. Without coverage each number must follow the
    // last, so 11, 12, 14 stops at 12. The rows with 2 ** 52 rule out counting up one by one,
    // which would not end in useful time.
    expect(forwardCursor(seqs.map(message), cursor, coverage)).toBe(expected);
  });

  test("a page with nothing new stalls it, unless the server vouches for more", () => {
    const { snapshot } = openThreadWindow(thread([20]), page([5, 6]));
    const same = appendNewerThreadPage(snapshot, 6, page([5, 6]));
    // Identity matters here: a page that adds nothing must not look like a change.
    expect(same.snapshot).toBe(snapshot);
    const asked = { probe: 7, newerCursor: 6, nextCursor: same.newerCursor };
    expect(forwardProbeAfterPage(asked)).toEqual({ stalled: true });
    // The larger of the coverages 9 and 12 counts, and the next probe starts right after it, at
    // 13.
    expect(forwardProbeAfterPage({ ...asked, reportedCoverage: 9, carriedCoverage: 12 })).toEqual({
      probe: 13,
      coverage: 12,
      stalled: false,
    });
  });
});

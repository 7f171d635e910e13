/*
 * Checks the time separators, the unread divider, the read boundary, the queues of calls for each
 * chat and the file sizes. Times are built from the device's calendar, so the expected labels hold
 * in any time zone. The queue tests run on fake timers, set before and restored after each one, so
 * a limit of ten seconds passes at once.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { createChatQueues } from "./chat-queues.ts";
import { formatFileSize, fileSizeParts } from "./file-size.ts";
import {
  formatTimeSeparator,
  settleReadBoundary,
  timeSeparatorIds,
  unreadDividerMessageId,
} from "./transcript.ts";

/** Times of the device's own calendar, whatever its zone. */
const local = (day: number, hour: number, minute: number, second = 0) =>
  new Date(2026, 2, day, hour, minute, second).toISOString();

test("the time is told first, after a pause and on a new day", () => {
  // Id 4 comes exactly 15 minutes after id 2, because the missing time of id 3 is skipped. Id 6
  // follows id 5 by just 14 minutes, but midnight lies between them.
  const times = [
    "soon",
    local(1, 10, 0),
    local(1, 10, 14, 59),
    undefined,
    local(1, 10, 29, 59),
    local(1, 23, 50),
    local(2, 0, 4),
    local(2, 0, 5),
  ];
  const messages = times.map((createdAt, index) => ({ id: `${index}`, createdAt }));
  // An unreadable time also leaves nothing to compare the next one with.
  expect([...timeSeparatorIds(messages)]).toEqual(["4", "5", "6"]);
  // Without the unreadable time, id 1 is the first message and its time is told.
  expect([...timeSeparatorIds(messages.slice(1))]).toEqual(["1", "4", "5", "6"]);
});

test("times read as people say them", () => {
  // Half past midnight shows that calendar days count: 9:05 on the 19th is less than 16 hours ago
  // and still reads as yesterday.
  const now = new Date(2026, 2, 20, 0, 30);
  const labels = { today: "Today", yesterday: "Yesterday" };
  const read = (day: number, locale = "en-GB") =>
    formatTimeSeparator(local(day, 9, 5), locale, labels, now);
  // Six days back is the last to be named by its weekday; seven days back gets a date.
  expect([read(20), read(19), read(14), read(13)]).toEqual([
    "Today 9:05",
    "Yesterday 9:05",
    "Saturday 9:05",
    expect.stringMatching(/^13 Mar, 0?9:05$/),
  ]);
  // This is no valid language tag, so formatting throws and the plain digits step in, for the
  // weekday as well.
  expect([read(14, "no locale"), read(13, "no locale")]).toEqual([
    "2026-03-14 09:05",
    "2026-03-13 09:05",
  ]);
  expect(formatTimeSeparator("soon", "en", labels)).toBe("");
});

// With 1 read and older messages from 2, nothing can be missing between them, so "b2" is the first
// unread. From 3, number 2 may not be loaded yet, so no divider is shown. With null, "b2" is the
// very first message and has nothing above it.
test.each([
  [null, null, null],
  [3, null, "b4"],
  [1, null, null],
  [1, 2, "b2"],
  [1, 3, null],
  [4, null, null],
])("read up to %s, older from %s: the divider stands before %s", (readSeq, older, expected) => {
  const messages = [
    { id: "b2", role: "bot" as const, seq: 2 },
    { id: "u3", role: "user" as const, seq: 3 },
    { id: "b4", role: "bot" as const, seq: 4 },
    { id: "progress:a", role: "bot" as const },
  ];
  expect(unreadDividerMessageId(messages, readSeq, older)).toBe(expected);
});

test("the divider stays where the first answer of a visit put it", () => {
  const first = settleReadBoundary({ visit: 1, seq: 3 }, 2, { visit: 2, seq: 5 });
  expect(first).toEqual({ visit: 2, seq: 5 });
  expect(settleReadBoundary(first, 2, { visit: 2, seq: 9 })).toBe(first);
  // The report belongs to visit 2, so it comes too late for visit 3 and changes nothing.
  expect(settleReadBoundary(first, 3, { visit: 2, seq: 9 })).toBe(first);
});

describe("calls of one chat", () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  test("run one after the other, beside those of other chats", async () => {
    const run = createChatQueues();
    const log: string[] = [];
    const task =
      (name: string, fails = false) =>
      async () => {
        log.push(`${name} starts`);
        await Promise.resolve();
        log.push(`${name} ends`);
        if (fails) throw new Error(name);
        return name;
      };
    // The first task fails on purpose: its error must reach its own caller and not keep "two" from
    // running.
    const results = [run("a", task("one", true)), run("a", task("two")), run("b", task("other"))];
    await vi.advanceTimersByTimeAsync(0); // a task that has ended holds up nobody
    expect(log).toHaveLength(6);
    expect(await Promise.allSettled(results)).toMatchObject([
      { reason: new Error("one") },
      { value: "two" },
      { value: "other" },
    ]);
    expect(log.filter((line) => !line.startsWith("other"))).toEqual([
      "one starts",
      "one ends",
      "two starts",
      "two ends",
    ]);
    // Second place in the log means that chat "b" started while "one" was still waiting.
    expect(log.indexOf("other starts")).toBe(1);
  });

  test("wait ten seconds at most for one that hangs", async () => {
    const run = createChatQueues();
    // This promise never settles, so nothing but the time limit can let the next call through.
    void run("a", () => new Promise(() => {}));
    const next = vi.fn<() => Promise<void>>(async () => {});
    void run("a", next);
    await vi.advanceTimersByTimeAsync(9_999);
    expect(next).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(1);
    expect(next).toHaveBeenCalled();
  });
});

// 1023.96 KB would round to 1024 KB, so it moves up to 1 MB. TB is the largest unit, and sizes
// that make no sense give an empty text.
test.each([
  [0, "0 B"],
  [1023, "1023 B"],
  [1536, "1.5 KB"],
  [1023.96 * 1024, "1 MB"],
  [1024 ** 5, "1024 TB"],
  [-1, ""],
  [NaN, ""],
])("%d bytes: %s", (bytes, expected) => {
  expect(formatFileSize(bytes)).toBe(expected);
});

test("sizes follow the locale", () => {
  expect(fileSizeParts(1536, "de")).toEqual({ amount: "1,5", unit: "KB" });
});

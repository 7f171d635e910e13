/*
 * Checks how a routine's past runs are paged, merged and put into words. The times to be formatted
 * carry no zone and are read as local, so the expected hours don't depend on where the tests run.
 */
import { expect, test } from "vitest";
import {
  formatCompactDuration,
  formatRoutineRunAt,
  mergeRoutineRunPages,
  routineHistoryPage,
} from "./run-history.ts";

test("the first page is asked for without a cursor", () => {
  const before = { id: "1", createdAt: "2030-01-01T00:00:00Z" };
  expect(routineHistoryPage("r", null)).toEqual({ routineId: "r", limit: 5 });
  expect(routineHistoryPage("r", before)).toEqual({ routineId: "r", before, limit: 20 });
});

const runs = (...ids: string[]) => ({ runs: ids.map((id) => ({ id })) });

test("a run on two pages is listed once", () => {
  const merged = mergeRoutineRunPages([runs("3", "2"), runs("2", "1")]);
  expect(merged.map(({ id }) => id)).toEqual(["3", "2", "1"]);
});

test("a run is shown at its start, with the year when it is another", () => {
  const now = new Date("2030-06-01T12:00:00");
  // Without a start, the time of creation is shown.
  const run = { createdAt: "2030-03-04T09:05:00", startedAt: null };
  // `\s` also accepts the narrow no-break space that some engines put before AM.
  expect(formatRoutineRunAt(run, "en-US", now)).toMatch(/^Mar 4, 9:05\sAM$/);
  const started = { ...run, startedAt: "2029-03-04T10:05:00" };
  expect(formatRoutineRunAt(started, "en-US", now)).toMatch(/^Mar 4, 2029, 10:05\sAM$/);
  // An invalid locale must not throw; only the start of the text is checked.
  expect(formatRoutineRunAt(run, "not a locale", now)).toMatch(/^Mar 4/);
});

// The unit is chosen before rounding, hence "1000ms" for 999.6 and "60s" for 59,600.
test.each([
  [0, "0ms"],
  [999.6, "1000ms"],
  [1000, "1s"],
  [1500, "1.5s"],
  [9960, "10s"],
  [59_600, "60s"],
  [61_000, "1m 01s"],
  [3_600_000, "60m 00s"],
  [-1, null],
  [null, null],
  [Infinity, null],
])("%s ms is %s", (duration, text) => {
  expect(formatCompactDuration(duration)).toBe(text);
});

/*
 * Checks how the next run of a schedule is found: by cron's own steps, by counting from an anchor
 * where those steps would be uneven, and across several expressions. It also covers the reading of
 * dates in a zone, on which the day-based runs rely. Each case passes its own "now", so the clock
 * plays no part.
 */
import { expect, test } from "vitest";
import {
  nextCronDate,
  nextCronDateAcross,
  nextCronDateAcrossStrict,
  nextRoutineRunDate,
  nextRoutineRunDateAcross,
  resolveRoutineNextRunAt,
} from "./next-run.ts";
import { wallClock, zonedDateTime } from "./zoned-date.ts";

const at = (text: string) => new Date(`${text}Z`);
const iso = (date: Date | null) => date?.toISOString().slice(0, 16);

// An hour isn't a multiple of 45 minutes, so those runs are counted from the anchor: 50 minutes
// after 10:00 one step has passed and the second falls at 11:30. Thirty minutes fit the hour, so
// the anchor 10:10 is ignored. A "now" at or before the anchor gives the first step after the
// anchor.
test.for([
  ["*/45 * * * *", "2024-05-01T10:00", "2024-05-01T10:50", "2024-05-01T11:30"],
  ["*/30 * * * *", "2024-05-01T10:10", "2024-05-01T10:50", "2024-05-01T11:00"],
  ["0 */5 * * *", "2024-05-01T01:00", "2024-05-01T23:30", "2024-05-02T02:00"],
  ["*/45 * * * *", "2024-05-01T10:00", "2024-05-01T10:00", "2024-05-01T10:45"],
  ["*/45 * * * *", "2024-05-01T10:00", "2024-05-01T09:00", "2024-05-01T10:45"],
])("%s from %s, at %s: %s", ([expression, anchor, now, next]) => {
  expect(iso(nextRoutineRunDate(expression!, at(anchor!), at(now!)))).toBe(next);
});

test("every second day stays at midnight when summer time begins", () => {
  const zone = "Europe/Berlin";
  const anchor = zonedDateTime("2024-03-28T00:00:00.5", zone)!;
  const runs = [anchor];
  for (let run = 0; run < 3; run += 1) {
    // The anchor stays the same while "now" moves on to the last run. From 30 March to 1 April
    // only 47 hours pass, so adding 48 would land at 01:00.
    runs.push(nextRoutineRunDate("0 0 */2 * *", anchor, runs.at(-1)!, zone));
  }
  expect(runs.map((run) => wallClock(run, zone))).toEqual([
    "2024-03-28T00:00:00",
    "2024-03-30T00:00:00",
    "2024-04-01T00:00:00",
    "2024-04-03T00:00:00",
  ]);
  // The wall clock texts above show no fraction, so the anchor's half second is checked
  // separately.
  expect(runs.map((run) => run.getMilliseconds())).toEqual([500, 500, 500, 500]);
});

test("a schedule runs at the earliest of its expressions", () => {
  const now = at("2024-05-01T10:50");
  // Two readable expressions keep to cron's steps, hence 11:00. With "nonsense" passed over below,
  // a single one is left and is counted from the anchor again, hence 11:30.
  const both = ["*/45 * * * *", "0 9 * * *"];
  expect(iso(nextRoutineRunDateAcross(both, at("2024-05-01T10:00"), now))).toBe("2024-05-01T11:00");
  expect(
    iso(nextRoutineRunDateAcross(["*/45 * * * *", "nonsense"], at("2024-05-01T10:00"), now)),
  ).toBe("2024-05-01T11:30");
  expect(iso(nextCronDateAcross(["0 9 * * *", "0 9 31 2 *", "bad"], now))).toBe("2024-05-02T09:00");
  expect(() => nextCronDateAcrossStrict(["0 9 * * *", "bad"], now)).toThrow("five fields");
  expect(nextRoutineRunDateAcross(["@once"], now, now)).toBeNull();
  expect(resolveRoutineNextRunAt("@once", now, "UTC", now)).toBe(now);
});

test("runs are found in the zone, and why there is none is said", () => {
  const now = at("2024-05-01T10:00");
  expect(iso(nextCronDate("0 9 * * *", now, "America/New_York"))).toBe("2024-05-01T13:00");
  // An unknown zone is treated as UTC, where 09:00 has already passed at 10:00.
  expect(iso(nextCronDate("0 9 * * *", now, "Atlantis/Center"))).toBe("2024-05-02T09:00");
  expect(() => nextCronDate("@once", now)).toThrow("one-shot");
  expect(() => nextCronDate("0 9 31 2 *", now)).toThrow("has no future run: 0 9 31 2 *");
});

// Impossible dates and times are refused, not rolled over into the next day or minute. An offset
// in the text wins over the zone, and digits beyond milliseconds are cut off, not rounded.
test.for([
  ["2024-02-30", "UTC", undefined],
  ["2024-01-01T24:00", "UTC", undefined],
  ["2024-01-01T10:00:60", "UTC", undefined],
  ["2024-01-01Z", "UTC", undefined],
  ["2024-01-01T10:00:00.5+02:00", "UTC", "2024-01-01T08:00:00.500Z"],
  ["2024-01-01 10:00-0530", "Asia/Tokyo", "2024-01-01T15:30:00.000Z"],
  ["2024-01-01t10:00z", "Asia/Tokyo", "2024-01-01T10:00:00.000Z"],
  ["2024-01-01", "Asia/Tokyo", "2023-12-31T15:00:00.000Z"],
  ["2024-01-01T00:00:00.1239", "Atlantis/Center", "2024-01-01T00:00:00.123Z"],
])("%s in %s is %s", ([text, zone, instant]) => {
  expect(zonedDateTime(text!, zone)?.toISOString()).toBe(instant);
});

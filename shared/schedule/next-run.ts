import { Cron } from "croner";
import { cronFields, type CronPreset, type CronUnit, presetFromCron } from "./cron-preset.ts";
import { isOneShotRoutineCron } from "./one-shot.ts";
import { CRON_INTERVAL_MAX } from "./preset-editor.ts";
import { instantOf, knownTimeZone, zonedDate } from "./zoned-date.ts";

const MINUTE_MS = 60_000;
const HOUR_MS = 60 * MINUTE_MS;
const DAY_MS = 24 * HOUR_MS;

/** The first run after an instant. Fails when there is none, or when the expression can't be read. */
export function nextCronDate(expression: string, after: Date, zone?: string): Date {
  if (isOneShotRoutineCron(expression)) {
    throw new Error("nextCronDate does not apply to one-shot routines");
  }
  const fields = cronFields(expression);
  if (fields.length !== 5) throw new RangeError("Cron expressions must contain five fields");
  // Without a function to run it starts no timer.
  const next = new Cron(fields.join(" "), { timezone: knownTimeZone(zone) }).nextRun(after);
  if (!next) throw new RangeError(`Cron expression has no future run: ${expression}`);
  return next;
}

/** `once` is the stored instant of a one-shot routine. */
export function resolveRoutineNextRunAt(
  expression: string,
  after: Date,
  zone?: string,
  once?: Date | null,
): Date | null {
  return isOneShotRoutineCron(expression) ? (once ?? null) : nextCronDate(expression, after, zone);
}

const evenIn: Record<CronUnit, number> = { minutes: 60, hours: 24, days: 1 };

/**
 * Cron starts its steps anew with each hour, day or month: every 45 minutes would run at :00 and
 * :45. Such an interval is counted from an anchor instead.
 */
export function unevenInterval(expression: string): CronPreset | undefined {
  const preset = presetFromCron(expression);
  const { freq, n, unit } = preset;
  const isInterval = freq === "Interval" && cronFields(expression).length === 5;
  const isUneven = n <= CRON_INTERVAL_MAX[unit] && evenIn[unit] % n !== 0;
  return isInterval && isUneven ? preset : undefined;
}

const later = (a: Date, b: Date) => (a > b ? a : b);

export function nextRoutineRunDate(
  expression: string,
  anchor: Date,
  now: Date,
  zone?: string,
): Date {
  const from = later(anchor, now);
  const interval = unevenInterval(expression);
  if (!interval) return nextCronDate(expression, from, zone);
  const { n, unit } = interval;
  if (unit === "days") return nextDayRun(n, anchor, from, zone);
  const step = n * (unit === "hours" ? HOUR_MS : MINUTE_MS);
  const count = Math.floor((from.getTime() - anchor.getTime()) / step) + 1;
  return new Date(anchor.getTime() + count * step);
}

/** At the anchor's time of day in the zone, also when the clocks have changed since. */
function nextDayRun(n: number, anchor: Date, from: Date, zone?: string): Date {
  const dayOf = (instant: Date) => {
    const { year, month, day } = zonedDate(instant, zone);
    return Date.UTC(year, month, day) / DAY_MS;
  };
  const runAfter = (days: number) => {
    const date = zonedDate(anchor, zone);
    date.day += days;
    return instantOf(date);
  };
  let count = Math.max(1, Math.floor((dayOf(from) - dayOf(anchor)) / n));
  while (runAfter(count * n) <= from) count += 1;
  return runAfter(count * n);
}

const earliest = (dates: Date[]): Date | null =>
  dates.reduce<Date | null>((first, date) => (first && first <= date ? first : date), null);

/** Null without a run. A schedule of several expressions keeps to cron's own steps. */
export function nextRoutineRunDateAcross(
  expressions: readonly string[],
  anchor: Date,
  now: Date,
  zone?: string,
): Date | null {
  const runs = upcomingRuns(expressions, later(anchor, now), zone);
  const [only] = runs;
  if (only && runs.length === 1) return nextRoutineRunDate(only.expression, anchor, now, zone);
  return earliest(runs.map(({ date }) => date));
}

/** Passes over what has no next run. */
export function nextCronDateAcross(
  expressions: readonly string[],
  after: Date,
  zone?: string,
): Date | null {
  return earliest(upcomingRuns(expressions, after, zone).map(({ date }) => date));
}

function upcomingRuns(expressions: readonly string[], after: Date, zone?: string) {
  return expressions.flatMap((expression) => {
    try {
      return [{ expression, date: nextCronDate(expression, after, zone) }];
    } catch {
      return []; // "@once" among them
    }
  });
}

/** For schedules that are being entered: fails with what is wrong with the first bad expression. */
export function nextCronDateAcrossStrict(
  expressions: readonly string[],
  after: Date,
  zone?: string,
): Date | null {
  const repeated = expressions.filter((expression) => !isOneShotRoutineCron(expression));
  return earliest(repeated.map((expression) => nextCronDate(expression, after, zone)));
}

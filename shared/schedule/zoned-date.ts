import { CronDate } from "croner";
import { isValidTimeZone } from "#contract/bots/time-zone.ts";
import { twoDigits } from "./cron-preset.ts";

/** Zones that this machine doesn't know count as UTC. */
export const knownTimeZone = (zone = "UTC"): string => (isValidTimeZone(zone) ? zone : "UTC");

/** What a calendar and a clock in the zone show. Its fields can be changed. */
export const zonedDate = (instant: Date, zone?: string): CronDate =>
  new CronDate(instant, knownTimeZone(zone));

/** The library itself drops the milliseconds. */
export const instantOf = (date: CronDate): Date => new Date(date.getTime() + date.ms);

const DATE_TIME =
  /^(\d{4}-\d{2}-\d{2})(?:[t ](\d{2}:\d{2})(?::(\d{2})(?:\.(\d+))?)?(z|[+-]\d{2}(?::?\d{2})?)?)?$/i;

/** Reads a date, or a date and time, as a clock in the zone shows it unless it has an offset. */
export function zonedDateTime(text: string, zone?: string): Date | null {
  const parts = DATE_TIME.exec(text.trim());
  if (!parts) return null;
  const [, day, time = "00:00", second = "00", fraction = "", offset] = parts;
  const clock = `${day}T${time}:${second}`;
  if (!exists(clock)) return null;
  const milliseconds = fraction.slice(0, 3).padEnd(3, "0");
  if (offset) return parse(`${clock}.${milliseconds}${fullOffset(offset)}`);
  const instant = instantOf(new CronDate(clock, knownTimeZone(zone)));
  return new Date(instant.getTime() + Number(milliseconds));
}

function parse(text: string): Date | null {
  const instant = new Date(text);
  return Number.isNaN(instant.getTime()) ? null : instant;
}

/** Engines turn 30 February into 1 March. */
const exists = (clock: string) => parse(`${clock}Z`)?.toISOString().startsWith(clock) ?? false;

function fullOffset(offset: string) {
  if (/z/i.test(offset)) return "Z";
  const digits = offset.slice(1).replace(":", "").padEnd(4, "0");
  return `${offset[0]}${digits.slice(0, 2)}:${digits.slice(2)}`;
}

/** What a clock in the zone shows, without an offset. */
export function wallClock(instant: Date, zone?: string): string {
  const { year, month, day, hour, minute, second } = zonedDate(instant, zone);
  const date = [year, twoDigits(month + 1), twoDigits(day)].join("-");
  return `${date}T${[hour, minute, second].map(twoDigits).join(":")}`;
}

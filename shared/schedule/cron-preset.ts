import { isOneShotRoutineCron } from "./one-shot.ts";

export const CRON_FREQS = [
  "Every hour",
  "Every day",
  "Weekdays",
  "Every week",
  "Every month",
  "Interval",
  "Advanced",
] as const;
export type CronFreq = (typeof CRON_FREQS)[number];
export type CronUnit = "minutes" | "hours" | "days";

/** What a schedule editor edits: which of the fields count depends on `freq`. */
export interface CronPreset {
  freq: CronFreq;
  /** Every `n` of `unit`. */
  n: number;
  unit: CronUnit;
  /** On a 12-hour clock, such as "9:00 AM". */
  time: string;
  /** What "Advanced" edits: the expression itself. */
  cron: string;
}

export const DEFAULT_ADVANCED_CRON = "*/3 * * * *";

export const defaultCronPreset = (): CronPreset => ({
  freq: "Every day",
  n: 3,
  unit: "minutes",
  time: "9:00 AM",
  cron: "",
});

export const cronFields = (expression: string): string[] => expression.trim().split(/\s+/);

/** The k of "*" + "/k". */
export function cronStep(field: string): number | undefined {
  const amount = Number(/^\*\/(\d+)$/.exec(field)?.[1]);
  return amount > 0 ? amount : undefined;
}

/** A field that is nothing but a number between the two. */
export function cronNumber(field: string, from: number, to: number): number | undefined {
  const number = /^\d+$/.test(field) ? Number(field) : -1;
  return number >= from && number <= to ? number : undefined;
}

/** As clocks show minutes. */
export const twoDigits = (minute: number): string => String(minute).padStart(2, "0");

/** "9:05 AM", whatever the language. Nothing unless both fields are plain numbers. */
export function cronClockTime(minuteField: string, hourField: string): string | undefined {
  const minute = cronNumber(minuteField, 0, 59);
  const hour = cronNumber(hourField, 0, 23);
  if (minute === undefined || hour === undefined) return undefined;
  const shownHour = hour % 12 === 0 ? 12 : hour % 12;
  return `${shownHour}:${twoDigits(minute)} ${hour < 12 ? "AM" : "PM"}`;
}

/** Never fails: what no other preset can express is "Advanced". */
export function presetFromCron(expression: string): CronPreset {
  const known = isOneShotRoutineCron(expression) ? undefined : knownPreset(cronFields(expression));
  return {
    ...defaultCronPreset(),
    ...(known ?? { freq: "Advanced", cron: expression.trim() }),
  };
}

function knownPreset(fields: string[]): Partial<CronPreset> | undefined {
  const [minute, hour, day, month, weekday] = fields;
  if (!minute || !hour || !day || month !== "*" || !weekday) return undefined;
  const interval = intervalPreset(minute, hour, day, weekday);
  if (interval) return interval;

  const time = cronClockTime(minute, hour);
  if (time === undefined) return undefined;
  switch (`${day} ${weekday}`) {
    case "* 1-5":
      return { freq: "Weekdays", time };
    case "* 1":
      return { freq: "Every week", time };
    case "1 *":
      return { freq: "Every month", time };
    case "* *":
      return { freq: "Every day", time };
    default:
      return undefined;
  }
}

function intervalPreset(
  minute: string,
  hour: string,
  day: string,
  weekday: string,
): Partial<CronPreset> | undefined {
  if (weekday !== "*") return undefined;
  if (hour === "*" && day === "*") {
    return minute === "0" ? { freq: "Every hour" } : every(minute, "minutes");
  }
  if (minute !== "0") return undefined;
  if (day === "*") return every(hour, "hours");
  return hour === "0" ? every(day, "days") : undefined;
}

function every(field: string, unit: CronUnit): Partial<CronPreset> | undefined {
  const n = cronStep(field);
  return n === undefined ? undefined : { freq: "Interval", n, unit };
}

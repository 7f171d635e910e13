/*
 * Puts schedules into words, in English unless other labels are passed. formatCron first handles
 * the one-time marker, then tries to describe the five fields directly, and leaves the rest to the
 * presets, which fall back to showing the expression. Editors that already hold a preset can skip
 * the parsing through formatSchedule, or take its two parts from describeCronPreset. Wording comes
 * from the labels throughout, so a new language needs only another set of them.
 */
import {
  cronClockTime,
  cronFields,
  cronNumber,
  type CronPreset,
  cronStep,
  DEFAULT_ADVANCED_CRON,
  presetFromCron,
  twoDigits,
} from "./cron-preset.ts";
import { isOneShotRoutineCron } from "./one-shot.ts";
import { cronWeekdays, isUnbrokenRun } from "./weekdays.ts";

/** "Every" and "5 minutes": an editor shows the two apart. */
export interface ScheduleWords {
  lead: string;
  /**
   * Empty when the lead says it all, as for "Every hour".
   */
  detail: string;
}

/** The words in which schedules are described. */
export interface CronLabels {
  oneTime: string;
  everyHour: string;
  cron: string;
  everyDay: string;
  weekdays: string;
  weekends: string;
  /**
   * Used for the "Every week" preset, whose expression is fixed to weekday 1.
   */
  everyMonday: string;
  monthly: string;
  /** Sunday first. */
  weekdayNames: readonly string[];
  /**
   * The unit arrives in the plural, such as "minutes", also for an amount of 1; choosing the right
   * form is up to the label.
   */
  interval(amount: number, unit: string): ScheduleWords;
  atTime(time: string): string;
  onThe1stAt(time: string): string;
  onDayAt(day: number, time: string): string;
  hourAtMinute(minute: number): string;
  /** Without it the expression itself is shown. */
  hoursAtMinute?(amount: number, minute: number): string;
  daySpan(from: string, to: string): string;
  everyDays(names: readonly string[]): string;
}

function ordinal(day: number) {
  // 11 to 13 must be caught before the last digit is looked at, or 11 would become "11st". Further
  // down 22 gives "nd", and 15 finds no entry and gets "th".
  if (day >= 11 && day <= 13) return `${day}th`;
  return `${day}${["th", "st", "nd", "rd"][day % 10] ?? "th"}`;
}

export const ENGLISH_CRON_LABELS: CronLabels = {
  oneTime: "One-time",
  everyHour: "Every hour",
  cron: "Cron",
  everyDay: "Every day",
  weekdays: "Weekdays",
  weekends: "Weekends",
  everyMonday: "Every Monday",
  monthly: "Monthly",
  weekdayNames: ["Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"],
  interval: (amount, unit) => ({
    lead: "Every",
    detail: `${amount} ${amount === 1 ? unit.replace(/s$/, "") : unit}`,
  }),
  atTime: (time) => `at ${time}`,
  onThe1stAt: (time) => `on the 1st at ${time}`,
  onDayAt: (day, time) => `on the ${ordinal(day)} at ${time}`,
  hourAtMinute: (minute) => `Every hour at :${twoDigits(minute)}`,
  hoursAtMinute: (amount, minute) => `Every ${amount} hours at :${twoDigits(minute)}`,
  daySpan: (from, to) => `${from} to ${to}`,
  everyDays(names) {
    // Joins all names but the last: Monday, Tuesday and Thursday give "Monday, Tuesday", then "
    // and Thursday". For a single name this is empty, and so the "and" is dropped too.
    const first = names.slice(0, -1).join(", ");
    return `Every ${first && `${first} and `}${names.at(-1) ?? ""}`;
  },
};

export function describeCronPreset(
  { freq, n, unit, time, cron }: CronPreset,
  labels: CronLabels = ENGLISH_CRON_LABELS,
): ScheduleWords {
  switch (freq) {
    case "Interval":
      return labels.interval(n, unit);
    case "Every hour":
      return { lead: labels.everyHour, detail: "" };
    case "Advanced":
      // An empty expression shows the default that cronFromPreset would also produce for it, so
      // words and schedule agree.
      return { lead: labels.cron, detail: cron || DEFAULT_ADVANCED_CRON };
    case "Weekdays":
      return { lead: labels.weekdays, detail: labels.atTime(time) };
    case "Every week":
      return { lead: labels.everyMonday, detail: labels.atTime(time) };
    case "Every month":
      return { lead: labels.monthly, detail: labels.onThe1stAt(time) };
    case "Every day":
    default:
      return { lead: labels.everyDay, detail: labels.atTime(time) };
  }
}

export function formatSchedule(preset: CronPreset, labels = ENGLISH_CRON_LABELS): string {
  const { lead, detail } = describeCronPreset(preset, labels);
  // Dropping the empty detail avoids a trailing space after "Every hour".
  return [lead, detail].filter(Boolean).join(" ");
}

/** Describes any expression. One that words can't express is shown as it is. */
export function formatCron(expression: string, labels = ENGLISH_CRON_LABELS): string {
  if (isOneShotRoutineCron(expression)) return labels.oneTime;
  return (
    describeFields(cronFields(expression), labels) ??
    formatSchedule(presetFromCron(expression), labels)
  );
}

/** What the presets can't express but words can. */
function describeFields(fields: string[], labels: CronLabels): string | undefined {
  const [minute = "", hour = "", day = "", month, weekday = ""] = fields;
  // Undefined here and below means that no words fit, and hands the expression on to the presets.
  if (fields.length !== 5 || month !== "*") return undefined;
  if (day === "*" && weekday === "*") return describeMinute(minute, hour, labels);
  const time = cronClockTime(minute, hour);
  if (time === undefined) return undefined;
  // The case of both fields being "*" has returned above, so the day must now be a plain number; a
  // list or range of dates gets no words.
  if (weekday === "*") {
    const date = cronNumber(day, 1, 31);
    return date !== undefined ? `${labels.monthly} ${labels.onDayAt(date, time)}` : undefined;
  }
  // With both a day of the month and a weekday set, as in "0 9 15 * 1", this stays undefined and
  // the expression itself is shown.
  const days = day === "*" ? cronWeekdays(weekday) : undefined;
  return days && `${describeWeekdays(days, labels)} ${labels.atTime(time)}`;
}

function describeMinute(minuteField: string, hour: string, labels: CronLabels) {
  // Starts at 1 because minute 0 belongs to the presets, which say "Every 6 hours" without ":00".
  const minute = cronNumber(minuteField, 1, 59);
  if (minute === undefined) return undefined;
  if (hour === "*") return labels.hourAtMinute(minute);
  // An hour that is no step counts as 1 and fails the test below. So "5 4 * * *" goes on to the
  // presets and reads "Every day at 4:05 AM".
  const step = cronStep(hour) ?? 1;
  // Steps that don't divide the day start over at midnight, which these words would hide.
  return step > 1 && step < 24 && 24 % step === 0
    ? labels.hoursAtMinute?.(step, minute)
    : undefined;
}

/**
 * Recognises whole sets by their size, so `days` must hold no day twice. Five days without
 * Saturday and Sunday can then only be Monday to Friday.
 */
function describeWeekdays(days: number[], labels: CronLabels): string {
  const hasWeekend = days.includes(6) || days.includes(0);
  if (days.length === 7) return labels.everyDay;
  if (days.length === 5 && !hasWeekend) return labels.weekdays;
  if (days.length === 2 && days.includes(6) && days.includes(0)) return labels.weekends;
  // Labels with too few names fall back to the English ones.
  const names = days.map(
    (day) => labels.weekdayNames[day] ?? ENGLISH_CRON_LABELS.weekdayNames[day] ?? "",
  );
  // A span needs at least three days in a row: 1-3 reads "Monday to Wednesday", while two
  // neighbouring days are joined by name. It takes its ends from the first and last name, so the
  // order of `days` shows in the text.
  const [first = ""] = names;
  return days.length > 2 && isUnbrokenRun(days)
    ? labels.daySpan(first, names.at(-1) ?? "")
    : labels.everyDays(names);
}

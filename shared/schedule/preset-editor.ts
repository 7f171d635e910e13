import {
  type CronPreset,
  type CronUnit,
  DEFAULT_ADVANCED_CRON,
  defaultCronPreset,
} from "./cron-preset.ts";

const INTERVAL_AMOUNTS = [1, 2, 3, 5, 10, 15, 30, 45];
/** What a cron field of that unit can step by. */
export const CRON_INTERVAL_MAX: Record<CronUnit, number> = { minutes: 59, hours: 23, days: 31 };

/** The amounts to choose from. One that a schedule has already is among them. */
export function cronIntervalAmounts(unit: CronUnit, current?: number): number[] {
  const maximum = CRON_INTERVAL_MAX[unit];
  const offered = INTERVAL_AMOUNTS.filter((amount) => amount <= maximum);
  if (current === undefined || current > maximum || offered.includes(current)) return offered;
  return [...offered, current].toSorted((a, b) => a - b);
}

/** For a change of unit, after which the amount may be too large. */
export function clampIntervalAmount(amount: number, unit: CronUnit): number {
  return amount <= CRON_INTERVAL_MAX[unit] ? amount : Math.max(...cronIntervalAmounts(unit));
}

export function cronFromPreset(preset: CronPreset): string {
  switch (preset.freq) {
    case "Advanced":
      return preset.cron.trim() || DEFAULT_ADVANCED_CRON;
    case "Every hour":
      return "0 * * * *";
    case "Interval":
      return intervalCron(preset);
    case "Weekdays":
      return `${timeFields(preset.time)} * * 1-5`;
    case "Every week":
      return `${timeFields(preset.time)} * * 1`;
    case "Every month":
      return `${timeFields(preset.time)} 1 * *`;
    case "Every day":
    default:
      return `${timeFields(preset.time)} * * *`;
  }
}

function intervalCron({ n, unit }: CronPreset) {
  const step = `*/${Number.isFinite(n) && n > 0 ? n : 5}`;
  if (unit === "days") return `0 0 ${step} * *`;
  return unit === "hours" ? `0 ${step} * * *` : `${step} * * * *`;
}

/** Minute and hour. A time without "AM" or "PM" is one of a 24-hour clock. */
function timeFields(time: string) {
  const [hourText = "", minuteText = ""] = (time || defaultCronPreset().time).split(":");
  const hour = Number.parseInt(hourText, 10);
  const minute = Number.parseInt(minuteText.slice(0, 2) || "00", 10);
  if (/pm/i.test(time) && hour < 12) return `${minute} ${hour + 12}`;
  return `${minute} ${/am/i.test(time) && hour === 12 ? 0 : hour}`;
}

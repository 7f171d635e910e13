/*
 * Puts intervals such as "every 5 minutes" into Russian, where the form of the unit depends on the
 * last digits of the amount.
 */
import type { ScheduleWords } from "./schedules.ts";

/** For "21 день, 22 дня, 25 дней". */
export function russianPluralForm(number: number, one: string, few: string, many: string): string {
  const lastTwo = Math.abs(number) % 100;
  const last = lastTwo % 10;
  // Tested before the last digit, which would mislead here: 12 takes the third form, although 22
  // takes the second.
  if (lastTwo >= 11 && lastTwo <= 14) return many;
  if (last === 1) return one;
  return last >= 2 && last <= 4 ? few : many;
}

const units = new Map<string, [one: string, few: string, many: string]>([
  ["minutes", ["минуту", "минуты", "минут"]],
  ["hours", ["час", "часа", "часов"]],
  ["days", ["день", "дня", "дней"]],
]);

export function russianIntervalUnit(amount: number, unit: string): string {
  const forms = units.get(unit);
  return forms ? russianPluralForm(amount, ...forms) : unit;
}

export function russianInterval(amount: number, unit: string): ScheduleWords {
  const word = russianIntervalUnit(amount, unit);
  if (amount !== 1) return { lead: "Каждые", detail: `${amount} ${word}` };
  // An amount of one is left unsaid, and "Каждую" agrees with the feminine "минуту". An unknown
  // unit is shown as it came.
  return { lead: unit === "minutes" ? "Каждую" : "Каждый", detail: word };
}

/*
 * Checks the path between cron expressions, the presets of an editor and the words shown for them.
 * Expressions are turned into words, presets into expressions and back, and the amounts on offer
 * are held to what each unit allows. The Russian forms are checked at the numbers where they
 * change.
 */
import { expect, test } from "vitest";
import { defaultCronPreset, presetFromCron } from "./cron-preset.ts";
import { clampIntervalAmount, cronFromPreset, cronIntervalAmounts } from "./preset-editor.ts";
import { russianInterval } from "./russian.ts";
import { formatCron, formatSchedule } from "./schedules.ts";

// Rows that read "Cron …" are those that words would misstate or that can't be read: steps of five
// hours start over at midnight, "3-1" runs backwards, 60 is no minute, and a day of the month
// together with a weekday has no wording. Sunday is named last, also when written as 0. An empty
// expression shows the default one.
test.for([
  ["0 * * * *", "Every hour"],
  ["5 * * * *", "Every hour at :05"],
  ["30 */6 * * *", "Every 6 hours at :30"],
  ["0 */6 * * *", "Every 6 hours"],
  ["30 */5 * * *", "Cron 30 */5 * * *"],
  ["*/15 * * * *", "Every 15 minutes"],
  ["*/1 * * * *", "Every 1 minute"],
  ["0 0 */2 * *", "Every 2 days"],
  ["5 4 * * *", "Every day at 4:05 AM"],
  ["0 12 * * *", "Every day at 12:00 PM"],
  ["0 0 * * *", "Every day at 12:00 AM"],
  ["0 9 * * 1-5", "Weekdays at 9:00 AM"],
  ["0 9 * * 0,6", "Weekends at 9:00 AM"],
  ["0 9 * * 0-6", "Every day at 9:00 AM"],
  ["0 9 * * 1", "Every Monday at 9:00 AM"],
  ["0 9 * * 1-3", "Monday to Wednesday at 9:00 AM"],
  ["0 9 * * 5-7", "Friday to Sunday at 9:00 AM"],
  ["0 9 * * 0,1", "Every Monday and Sunday at 9:00 AM"],
  ["0 9 * * 1,2,4", "Every Monday, Tuesday and Thursday at 9:00 AM"],
  ["0 9 * * 3-1", "Cron 0 9 * * 3-1"],
  ["0 9 1 * *", "Monthly on the 1st at 9:00 AM"],
  ["0 9 11 * *", "Monthly on the 11th at 9:00 AM"],
  ["0 9 22 * *", "Monthly on the 22nd at 9:00 AM"],
  ["0 9 15 * 1", "Cron 0 9 15 * 1"],
  ["0 9 * 1 *", "Cron 0 9 * 1 *"],
  ["60 9 * * *", "Cron 60 9 * * *"],
  [" @once ", "One-time"],
  ["", "Cron */3 * * * *"],
])("%s reads: %s", ([expression, words]) => {
  expect(formatCron(expression!)).toBe(words);
});

/**
 * Seven is not among the amounts offered by default, so this also shows that an unusual amount
 * survives.
 */
const interval = { freq: "Interval", n: 7 } as const;

test.for([
  { freq: "Every hour" } as const,
  ...(["Every day", "Weekdays", "Every week", "Every month"] as const).map((freq) => {
    return { freq, time: "12:15 AM" };
  }),
  ...(["minutes", "hours", "days"] as const).map((unit) => ({ ...interval, unit })),
])("an editor gets back what it saved: %o", (chosen) => {
  // Fields that the chosen frequency doesn't use must hold their defaults, because presetFromCron
  // fills them in from there and the whole preset is compared.
  const preset = { ...defaultCronPreset(), ...chosen };
  expect(presetFromCron(cronFromPreset(preset))).toEqual(preset);
});

test("an editor's choices become expressions", () => {
  const preset = defaultCronPreset();
  expect(formatSchedule(preset)).toBe("Every day at 9:00 AM");
  expect(cronFromPreset({ ...preset, freq: "Every month", time: "2:05 PM" })).toBe("5 14 1 * *");
  // Without "AM" or "PM" the hour is taken as it stands. An amount of 0 can't be a step, so the
  // next case falls back to 5.
  expect(cronFromPreset({ ...preset, time: "21:30" })).toBe("30 21 * * *");
  expect(cronFromPreset({ ...preset, freq: "Interval", n: 0, unit: "hours" })).toBe("0 */5 * * *");
  expect(cronFromPreset({ ...preset, freq: "Advanced", cron: " @once" })).toBe("@once");
});

test("only amounts that the unit can hold are offered", () => {
  // The limit for hours is 23: that drops 30 and 45 and lets 7 in at its sorted place, while 24 is
  // not added.
  expect(cronIntervalAmounts("hours", 7)).toEqual([1, 2, 3, 5, 7, 10, 15]);
  expect(cronIntervalAmounts("hours", 24)).toEqual([1, 2, 3, 5, 10, 15]);
  // An amount that is too large becomes the largest one offered, 30, and not the limit of 31; 31
  // itself fits and stays.
  expect([clampIntervalAmount(45, "days"), clampIntervalAmount(31, "days")]).toEqual([30, 31]);
});

test("Russian numbers take their forms", () => {
  // 21 takes the same noun form as 1 but keeps "Каждые" and its number. 111 and 112 follow 11 and
  // 12, not 1 and 2.
  const words = [1, 2, 5, 11, 12, 21, 22, 25, 111, 112].map((amount) => {
    const { lead, detail } = russianInterval(amount, "minutes");
    return `${lead} ${detail}`;
  });
  expect(words).toEqual([
    "Каждую минуту",
    "Каждые 2 минуты",
    "Каждые 5 минут",
    "Каждые 11 минут",
    "Каждые 12 минут",
    "Каждые 21 минуту",
    "Каждые 22 минуты",
    "Каждые 25 минут",
    "Каждые 111 минут",
    "Каждые 112 минут",
  ]);
});

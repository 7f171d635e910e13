/*
 * Holds the handwritten day and month names to what `Intl.DateTimeFormat` writes, for each
 * interface language.
 */
import { expect, test } from "vitest";
import { shortDate, weekdayName } from "./day-names.ts";
import { dateLocaleForUi } from "./locale.ts";
import { UI_LOCALES } from "./locales.ts";

test.each(UI_LOCALES)("days are called as everywhere else: %s", (locale) => {
  const written = (options: Intl.DateTimeFormatOptions) =>
    new Intl.DateTimeFormat(dateLocaleForUi(locale), options);
  const weekday = written({ weekday: "long" });
  const date = written({ month: "short", day: "numeric" });
  // 2028 is a leap year, so 366 days from January 1 take in February 29; `Date` carries day
  // numbers above 31 into later months.
  const days = Array.from({ length: 366 }, (_, index) => new Date(2028, 0, 1 + index));
  expect(days.map((day) => weekdayName(day, locale))).toEqual(
    days.map((day) => weekday.format(day)),
  );
  expect(days.map((day) => shortDate(day, locale))).toEqual(days.map((day) => date.format(day)));
});

/*
 * Supplies the words and phrase builders from which a schedule is described in one language.
 * English gets the shared constant as it is; for the others each entry is an English key put
 * through `t`. Since `t` reads the active language, `locale` steers only the list separator and
 * the grammar of intervals, so the two have to agree or the result mixes languages.
 */
import { twoDigits } from "#shared/schedule/cron-preset.ts";
import { russianInterval } from "#shared/schedule/russian.ts";
import { type CronLabels, ENGLISH_CRON_LABELS } from "#shared/schedule/schedules.ts";
import type { UiLocale } from "./locales.ts";
import { getActiveUiLocale, t } from "./t.ts";

const eastAsian = new Set<UiLocale>(["ja", "zh-CN", "zh-TW"]);

/** The words for schedules in the active language. Made anew each time, as it may change. */
export function cronLabels(locale: UiLocale = getActiveUiLocale()): CronLabels {
  if (locale === "en") return ENGLISH_CRON_LABELS;
  const separator = eastAsian.has(locale) ? "、" : ", ";
  return {
    oneTime: t("One-time"),
    everyHour: t("Every hour"),
    cron: t("Cron"),
    everyDay: t("Every day"),
    weekdays: t("Weekdays"),
    weekends: t("Weekends"),
    everyMonday: t("Every Monday"),
    monthly: t("Monthly"),
    weekdayNames: ENGLISH_CRON_LABELS.weekdayNames.map((name) => t(name)),
    interval: (n, unit) => (locale === "ru" ? russianInterval(n, unit) : interval(n, unit, locale)),
    atTime: (time) => t("at {time}", { time }),
    onThe1stAt: (time) => t("on the 1st at {time}", { time }),
    onDayAt: (day, time) => t("on day {day} at {time}", { day, time }),
    hourAtMinute: (minute) => t("Every hour at :{minute}", { minute: twoDigits(minute) }),
    hoursAtMinute: (n, minute) =>
      t("Every {n} hours at :{minute}", { n, minute: twoDigits(minute) }),
    daySpan: (from, to) => t("{from} to {to}", { from, to }),
    // Monday, Wednesday and Friday give `days` "Monday, Wednesday" and `last` "Friday", each name
    // already translated. A single name takes the short form, and an empty list fills it with
    // nothing.
    everyDays(names) {
      const last = names.at(-1) ?? "";
      if (names.length < 2) return t("Every {day}", { day: last });
      return t("Every {days} and {last}", { days: names.slice(0, -1).join(separator), last });
    },
  };
}

/**
 * Languages in `eastAsian` get one whole phrase in `detail`, as in "5分ごと", because the word for
 * "every" may stand at its end.
 */
function interval(n: number, unit: string, locale: UiLocale) {
  const values = { n, unit: unitWord(n, unit) };
  return eastAsian.has(locale)
    ? { lead: "", detail: t("every {n} {unit}", values) }
    : { lead: t("Every"), detail: t("{n} {unit}", values) };
}

function unitWord(n: number, unit: string) {
  switch (unit) {
    case "minutes":
      return n === 1 ? t("minute") : t("minutes");
    case "hours":
      return n === 1 ? t("hour") : t("hours");
    case "days":
      return n === 1 ? t("day") : t("days");
    default:
      return unit;
  }
}

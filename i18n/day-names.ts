import type { UiLocale } from "./locales.ts";

interface DayNames {
  /** From Sunday on, with blanks between them. */
  weekdays: string;
  /** From January on. */
  months: string;
  date: string;
}

const numbers = "1 2 3 4 5 6 7 8 9 10 11 12";
const chinese: DayNames = {
  weekdays: "星期日 星期一 星期二 星期三 星期四 星期五 星期六",
  months: numbers,
  date: "{month}月{day}日",
};

/**
 * What `Intl.DateTimeFormat` would write. The first one that a start makes takes 50 ms, on a slow
 * device 200, and the inbox can't wait for it.
 */
const names: Record<UiLocale, DayNames> = {
  en: {
    weekdays: "Sunday Monday Tuesday Wednesday Thursday Friday Saturday",
    months: "Jan Feb Mar Apr May Jun Jul Aug Sep Oct Nov Dec",
    date: "{month} {day}",
  },
  "zh-CN": chinese,
  "zh-TW": chinese,
  ru: {
    weekdays: "воскресенье понедельник вторник среда четверг пятница суббота",
    months: "янв. февр. мар. апр. мая июн. июл. авг. сент. окт. нояб. дек.",
    date: "{day} {month}",
  },
  de: {
    weekdays: "Sonntag Montag Dienstag Mittwoch Donnerstag Freitag Samstag",
    months: "Jan. Feb. März Apr. Mai Juni Juli Aug. Sept. Okt. Nov. Dez.",
    date: "{day}. {month}",
  },
  nl: {
    weekdays: "zondag maandag dinsdag woensdag donderdag vrijdag zaterdag",
    months: "jan feb mrt apr mei jun jul aug sep okt nov dec",
    date: "{day} {month}",
  },
  ja: {
    weekdays: "日曜日 月曜日 火曜日 水曜日 木曜日 金曜日 土曜日",
    months: numbers,
    date: "{month}月{day}日",
  },
};

const nameAt = (list: string, index: number) => list.split(" ")[index] ?? "";

export const weekdayName = (date: Date, locale: UiLocale): string =>
  nameAt(names[locale].weekdays, date.getDay());

/** The day and the short name of its month. */
export const shortDate = (date: Date, locale: UiLocale): string =>
  names[locale].date
    .replace("{month}", nameAt(names[locale].months, date.getMonth()))
    .replace("{day}", String(date.getDate()));

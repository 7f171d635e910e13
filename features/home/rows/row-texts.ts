import type { SpaceBot } from "#contract/bots/spaces.ts";
import { statusLineText } from "#features/messages/presentation/approval-display.ts";
import { dateLocaleForUi } from "#i18n/locale.ts";
import type { UiLocale } from "#i18n/locales.ts";
import { t as translate, type Translate } from "#i18n/t.ts";
import { formatDate } from "#shared/runs/format-date.ts";
import { plainTextFromMarkdown } from "#shared/text/plain-text.ts";

const DAY_MS = 86_400_000;

/** The first words of a message, without its markup. */
export function previewSnippet(text: string, limit = 12, t: Translate = translate): string {
  const plain = plainTextFromMarkdown(statusLineText(text.trim(), t));
  return plain.split(/\s+/).filter(Boolean).slice(0, limit).join(" ");
}

/** A bot's title beside its name, when it is short and says more than the name. */
export function botTag(title: string | undefined, name: string, maximum = 22): string {
  const tag = title?.trim() ?? "";
  const repeatsName = tag.toLowerCase() === name.trim().toLowerCase();
  return repeatsName || tag.length > maximum ? "" : tag;
}

/** When a chat last changed: the time of day, then the weekday, then the date. */
export function formatThreadTime(
  value: string | number | Date,
  now: Date | number = Date.now(),
  locale?: UiLocale,
): string {
  const date = new Date(value);
  if (Number.isNaN(date.getTime())) return "";
  // Days with a change of the clock have 23 or 25 hours.
  const days = Math.round((midnight(new Date(now)) - midnight(date)) / DAY_MS);
  if (days <= 0) return `${twoDigits(date.getHours())}:${twoDigits(date.getMinutes())}`;
  return dayLabel(date, days < 7 ? "weekday" : "date", dateLocaleForUi(locale));
}

/** The same for a row of the inbox. While `day` is still missing, only chats of today have a time. */
export function rowTime(
  updatedAt: string | null | undefined,
  day: number | null,
  locale: UiLocale,
): string {
  if (!updatedAt) return "";
  const today = day ?? midnight(new Date());
  return day === null && Date.parse(updatedAt) < today
    ? ""
    : formatThreadTime(updatedAt, today, locale);
}

const dayLabels = new Map<string, string>();
const dayOptions = {
  weekday: { weekday: "long" },
  date: { month: "short", day: "numeric" },
} as const;

/** Writing a date is slow, most of all on a phone, and many chats share their days. */
function dayLabel(date: Date, form: keyof typeof dayOptions, locale: string): string {
  const key = [locale, form, midnight(date)].join();
  const label = dayLabels.get(key) ?? formatDate(date, locale, dayOptions[form]);
  dayLabels.set(key, label);
  return label;
}

const midnight = (date: Date) =>
  new Date(date.getFullYear(), date.getMonth(), date.getDate()).getTime();

const twoDigits = (number: number) => String(number).padStart(2, "0");

/** Those that have the query in their name, title or preview. */
export function filterBots<Bot extends Pick<SpaceBot, "name" | "preview"> & { title?: string }>(
  bots: Bot[],
  query: string,
): Bot[] {
  const wanted = query.trim().toLowerCase();
  if (wanted === "") return bots;
  return bots.filter(({ name, title = "", preview }) =>
    [name, title, preview].join(" ").toLowerCase().includes(wanted),
  );
}

import type { SpaceBot } from "#contract/bots/spaces.ts";
import { statusLineText } from "#features/messages/presentation/approval-display.ts";
import { shortDate, weekdayName } from "#i18n/day-names.ts";
import type { UiLocale } from "#i18n/locales.ts";
import { getActiveUiLocale, t as translate, type Translate } from "#i18n/t.ts";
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
  locale: UiLocale = getActiveUiLocale(),
): string {
  const date = new Date(value);
  if (Number.isNaN(date.getTime())) return "";
  // Days with a change of the clock have 23 or 25 hours.
  const days = Math.round((midnight(new Date(now)) - midnight(date)) / DAY_MS);
  if (days <= 0) return `${twoDigits(date.getHours())}:${twoDigits(date.getMinutes())}`;
  return days < 7 ? weekdayName(date, locale) : shortDate(date, locale);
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

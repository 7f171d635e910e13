/*
 * Turns the time and the status of an activity into short, translated texts. Both functions take
 * the translator as a parameter, and what they can't translate comes back empty, as a date or
 * unchanged.
 */
import { dateLocaleForUi } from "#i18n/locale.ts";
import { t as translate, type Translate } from "#i18n/t.ts";
import { formatDate } from "#shared/runs/format-date.ts";

/** How long ago something was; the date after a week. */
export function formatActivityRelativeTime(
  time: string | number | Date,
  now = Date.now(),
  t: Translate = translate,
): string {
  const date = new Date(time);
  if (Number.isNaN(date.getTime())) return "";
  // Each unit is rounded down: 119 minutes read as 1h. A time in the future gives a negative
  // number and so reads as "just now".
  const minutes = Math.floor((now - date.getTime()) / 60_000);
  if (minutes < 1) return t("just now");
  if (minutes < 60) return t("{count}m ago", { count: minutes });
  const hours = Math.floor(minutes / 60);
  if (hours < 24) return t("{count}h ago", { count: hours });
  const days = Math.floor(hours / 24);
  if (days < 7) return t("{count}d ago", { count: days });
  return formatDate(date, dateLocaleForUi(), { month: "short", day: "numeric" });
}

/**
 * Holds keys for the translator, looked up at each call, not finished texts.
 */
const statusLabels = new Map([
  ["queued", "Queued"],
  ["leased", "Starting"],
  ["running", "Running"],
  ["waiting_input", "Needs input"],
  ["waiting_takeover", "Needs takeover"],
  ["completed", "Done"],
  ["failed", "Failed"],
  ["cancelled", "Cancelled"],
]);

/** A status of a newer server stands for itself. */
export function activityStatusLabel(status: string, t: Translate = translate): string {
  const label = statusLabels.get(status);
  return label === undefined ? status : t(label);
}

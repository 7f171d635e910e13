import type { Routine } from "#contract/work/routines.ts";
import { cronLabels } from "#i18n/cron-labels.ts";
import type { UiLocale } from "#i18n/locales.ts";
import type { Translate } from "#i18n/t.ts";
import { formatCron } from "#shared/schedule/schedules.ts";

/** What `useI18n()` returns. */
interface Language {
  t: Translate;
  locale: UiLocale;
}

const joined = (pieces: (string | false | null)[]) => pieces.filter(Boolean).join(", ");

function messageTrigger(provider: string, t: Translate) {
  if (provider === "slack") return t("Slack message");
  return provider === "teams" ? t("Teams message") : t("Message event");
}

/** All that starts a routine, with the zone in which its times are meant. */
export function routineSchedule(routine: Routine, zone: string | undefined, language: Language) {
  const { t, locale } = language;
  const labels = cronLabels(locale);
  const triggers = joined([
    ...routine.crons.map((cron) => formatCron(cron, labels)),
    routine.webhookEnabled && t("Webhook"),
    routine.githubEnabled && t("Git event"),
    routine.messageProvider && messageTrigger(routine.messageProvider, t),
    Boolean(routine.watch) && t("When something changes"),
  ]);
  return triggers && zone ? `${triggers} (${zone})` : triggers || (zone ?? "");
}

export function routineStatusLine(routine: Routine, language: Language): string {
  const { t } = language;
  const state = routine.active ? t("Active") : t("Paused");
  return joined([state, routineSchedule(routine, routine.timezone, language)]);
}

/** The zone is named only when it isn't the device's. */
export function routineRowDetail(
  routine: Routine,
  deviceZone: string | undefined,
  language: Language,
): string {
  const { t } = language;
  const zone = routine.timezone === deviceZone ? undefined : routine.timezone;
  return joined([routineSchedule(routine, zone, language), !routine.active && t("Paused")]);
}

export const routineRowLabel = ({ name, active }: Routine, t: Translate): string =>
  active ? t("{name}, On", { name }) : t("{name}, Off", { name });

export function deviceTimeZone(): string | undefined {
  try {
    return new Intl.DateTimeFormat().resolvedOptions().timeZone || undefined;
  } catch {
    return undefined;
  }
}

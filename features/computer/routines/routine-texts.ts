/*
 * Builds the short texts that describe a routine: what starts it, in which time zone, and whether
 * it is active. `routineSchedule` gathers the triggers, and the status line and the row's detail
 * each add the state in their own way.
 */
import type { Routine } from "#contract/work/routines.ts";
import { cronLabels } from "#i18n/cron-labels.ts";
import { t as translate, type Translate } from "#i18n/t.ts";
import { formatCron } from "#shared/schedule/schedules.ts";

/**
 * Drops false, null and empty pieces, so a trigger that is off leaves no stray comma.
 */
const joined = (pieces: (string | false | null)[]) => pieces.filter(Boolean).join(", ");

function messageTrigger(provider: string, t: Translate) {
  if (provider === "slack") return t("Slack message");
  return provider === "teams" ? t("Teams message") : t("Message event");
}

/** All that starts a routine, with the zone in which its times are meant. */
export function routineSchedule(routine: Routine, zone?: string, t: Translate = translate) {
  const labels = cronLabels();
  const triggers = joined([
    ...routine.crons.map((cron) => formatCron(cron, labels)),
    routine.webhookEnabled && t("Webhook"),
    routine.githubEnabled && t("Git event"),
    routine.messageProvider && messageTrigger(routine.messageProvider, t),
    Boolean(routine.watch) && t("When something changes"),
  ]);
  // Triggers "A, B" with zone "UTC" give "A, B (UTC)". Without triggers the zone stands alone, and
  // without either the text is empty.
  return triggers && zone ? `${triggers} (${zone})` : triggers || (zone ?? "");
}

export function routineStatusLine(routine: Routine, t: Translate = translate): string {
  const state = routine.active ? t("Active") : t("Paused");
  return joined([state, routineSchedule(routine, routine.timezone, t)]);
}

/** The zone is named only when it isn't the device's. */
export function routineRowDetail(
  routine: Routine,
  deviceZone?: string,
  t: Translate = translate,
): string {
  // An unknown device zone matches no named one, so the routine's zone is then shown.
  const zone = routine.timezone === deviceZone ? undefined : routine.timezone;
  return joined([routineSchedule(routine, zone, t), !routine.active && t("Paused")]);
}

export const routineRowLabel = ({ name, active }: Routine, t: Translate = translate): string =>
  active ? t("{name}, On", { name }) : t("{name}, Off", { name });

export function deviceTimeZone(): string | undefined {
  try {
    return new Intl.DateTimeFormat().resolvedOptions().timeZone || undefined;
  } catch {
    // Callers get the same undefined for an error as for an empty zone.
    return undefined;
  }
}

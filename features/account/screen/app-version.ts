/*
 * Works out which version of the app runs and words it for display. The native label comes from
 * the installation, with the configured version filling gaps. The update is first reduced to an
 * `UpdateInfo`, which `formatUpdateLabel` then turns into translated text.
 */
import type { Translate } from "#i18n/t.ts";
import { appInfo } from "#platform/runtime/app-info.ts";
import { configuredVersion } from "#platform/runtime/configured-version.ts";
import { appUpdates } from "#platform/runtime/updates.ts";

/** Where the running code came from: with the installed app, or over the air. */
export type UpdateInfo =
  | { kind: "embedded" }
  | { kind: "ota"; id: string; channel: string | null; createdAt: string | null };

type Text = string | null | undefined;

/**
 * Each half falls back by itself: an installed version of " " with build "42" and a configured
 * "1.0.0" gives "1.0.0 (42)".
 */
export function getAppVersionInfo(installed = appInfo, updates = appUpdates) {
  const nativeLabel = formatNativeVersionLabel(
    installed.nativeApplicationVersion?.trim() || configuredVersion.version,
    installed.nativeBuildVersion?.trim() || configuredVersion.build,
  );
  return { nativeLabel, update: runningUpdate(updates) };
}

function runningUpdate({
  isEnabled,
  runningId,
  channel,
  createdAt,
}: typeof appUpdates): UpdateInfo {
  const id = runningId?.trim();
  if (!isEnabled || !id) return { kind: "embedded" };
  // `toISOString` throws on an invalid date, so such a date is dropped first. The day kept is the
  // one in UTC.
  const isDated = createdAt !== null && !Number.isNaN(createdAt.getTime());
  return {
    kind: "ota",
    id: shortUpdateId(id),
    channel: channel?.trim() || null,
    createdAt: isDated ? createdAt.toISOString().slice(0, 10) : null,
  };
}

export function formatNativeVersionLabel(givenVersion: Text, givenBuild: Text): string | null {
  const version = givenVersion?.trim();
  const build = givenBuild?.trim();
  return version && build ? `${version} (${build})` : version || build || null;
}

/**
 * "AB-CD1234-EF" becomes "abcd1234". An id of hyphens alone would end up empty, so it is cut as it
 * stands.
 */
export const shortUpdateId = (id: string): string =>
  (id.replaceAll("-", "").toLowerCase() || id).slice(0, 8);

export function formatUpdateLabel(update: UpdateInfo, t: Translate): string {
  if (update.kind === "embedded") return t("Embedded");
  const { id, channel, createdAt: date } = update;
  if (channel && date) return t("{channel} {id}, {date}", { channel, id, date });
  if (channel) return t("{channel} {id}", { channel, id });
  return date ? t("OTA {id}, {date}", { id, date }) : t("OTA {id}", { id });
}

/*
 * Hands the session's address, token, space and language to the native notification service, and
 * reads or changes its settings. Where there is no such service, resuming, stopping and saving do
 * nothing, and questions about settings get a fallback answer. Resuming and saving both refuse an
 * address that is malformed or draws a warning, but only saving throws for it.
 */
import { getActiveUiLocale, t } from "#i18n/t.ts";
import { notifications } from "#platform/device/notifications.ts";
import { appInfo } from "#platform/runtime/app-info.ts";
import {
  type LiveNotificationSettings,
  notificationService,
} from "#platform/runtime/native-modules.ts";
import { apiBaseWarning, normalizeApiBase } from "../session/address.ts";
import { dismissThreadNotifications } from "./thread-notifications.ts";

export const DEFAULT_LIVE_NOTIFICATION_SETTINGS: LiveNotificationSettings = {
  liveConnection: false,
  messages: true,
  scheduledTasks: true,
  needsAttention: true,
};

/** The token that goes with an address must not cross the open net. Throws with a text for people. */
function safeAddress(apiBase: string): string {
  const address = normalizeApiBase(apiBase);
  if (!address.ok) throw new Error(address.error);
  const warning = apiBaseWarning(address.url);
  if (warning) throw new Error(warning);
  return address.url;
}

/** For every moment at which server, account, space or language may have changed. */
export async function resumeLiveNotifications(
  apiBase: string,
  token: string,
  spaceId: string,
): Promise<void> {
  // A missing token or an unsuitable address ends the call quietly, but a failure of the service
  // itself still reaches the caller.
  const service = notificationService();
  if (!service || !token) return;
  const address = normalizeApiBase(apiBase);
  if (!address.ok || apiBaseWarning(address.url)) return;
  await service.resume(address.url, token, spaceId, getActiveUiLocale());
}

export async function stopLiveNotifications(isSessionCleared = false): Promise<void> {
  await notificationService()?.stop(isSessionCleared);
}

/**
 * The fallback is the shared constant itself, not a copy, so callers must not change what they
 * get.
 */
export async function getLiveNotificationSettings(): Promise<LiveNotificationSettings> {
  return (await notificationService()?.getSettings()) ?? DEFAULT_LIVE_NOTIFICATION_SETTINGS;
}

/** Fails with a text for people, having stored nothing. */
export async function setLiveNotificationSettings(
  settings: LiveNotificationSettings,
  apiBase: string,
  token: string,
  spaceId: string,
): Promise<void> {
  const service = notificationService();
  if (!service) return;
  const address = safeAddress(apiBase);
  // Permission is asked for only when the live connection is to be on, so switching it off can't
  // fail for lack of it. This and the address check come before the settings are handed over, so a
  // refusal leaves the old ones in force.
  if (settings.liveConnection && !(await mayNotify())) {
    throw new Error(t("Android blocked notifications."));
  }
  await service.setSettings(settings, address, token, spaceId, getActiveUiLocale());
}

export async function mayNotify(): Promise<boolean> {
  // The person is asked only if permission hasn't been granted yet.
  return (await notifications.permission()) === "granted" || notifications.requestPermission();
}

export async function afterChatNotifyChange(
  apiBase: string,
  token: string,
  spaceId: string,
  { threadId, notify }: { threadId?: string; notify: boolean },
): Promise<void> {
  // A failure here is swallowed so that the notifications of a muted chat are still dismissed.
  await resumeLiveNotifications(apiBase, token, spaceId).catch(() => {});
  if (!notify && threadId) await dismissThreadNotifications({ threadId }).catch(() => {});
}

/** Without the native service, the system's own page is all that there is to set. */
export const openLiveNotificationSettings = (): Promise<void> =>
  (notificationService() ?? notifications).openSettings();

export async function openPromotedNotificationSettings(): Promise<void> {
  await notificationService()?.openPromotedSettings();
}

export async function canPostPromotedNotifications(): Promise<boolean> {
  // Without the service the answer is yes, so a caller can't take true as a sign that the service
  // exists.
  return (await notificationService()?.canPostPromotedNotifications()) ?? true;
}

export function hasLiveUpdateSettings(): boolean {
  const service = notificationService();
  if (!service) return false;
  // A service that lacks this method is judged by the system's API level: 36 gives true, 35 gives
  // false, and an unknown level counts as 0.
  return service.hasPromotedSettings?.() ?? (appInfo.apiLevel ?? 0) >= 36;
}

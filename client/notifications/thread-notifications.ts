import { type NotificationData, notifications } from "#platform/device/notifications.ts";
import { notificationService } from "#platform/runtime/native-modules.ts";

/** The chat that a notification is about. */
export interface NotificationTarget {
  botId?: string;
  threadId?: string;
  groupId?: string;
}

/** The server's push notices and the app's own service write the same fields differently. */
function field(data: NotificationData, name: "botId" | "groupId" | "threadId"): string {
  const value = data[name] ?? data[`velmorix.${name}`];
  return typeof value === "string" ? value : "";
}

export function notificationTargetsThread(
  data: NotificationData | null | undefined,
  target: NotificationTarget | null | undefined,
): boolean {
  if (!data || !target) return false;
  const threadId = field(data, "threadId");
  const groupId = field(data, "groupId");
  if (target.threadId && threadId) return threadId === target.threadId;
  if (target.groupId) return groupId === target.groupId;
  return Boolean(target.botId) && !groupId && field(data, "botId") === target.botId;
}

let openTarget: NotificationTarget | null = null;
let isConfigured = false;

/** What is on screen anyway, or merely tells of finished work, doesn't interrupt. */
export function configureForegroundNotifications(): void {
  if (isConfigured) return;
  isConfigured = true;
  notifications.setForegroundHandler(
    (data) => data?.["kind"] !== "completion" && !notificationTargetsThread(data, openTarget),
  );
}

export async function dismissThreadNotifications(target: NotificationTarget): Promise<void> {
  if (!target.botId && !target.threadId && !target.groupId) return;
  const shown = await notifications.shown();
  const about = shown.filter(({ data }) => notificationTargetsThread(data, target));
  await Promise.all(about.map(({ id }) => notifications.dismiss(id)));
}

/** What the native service knows; undefined before the first hand-over and after a failed one. */
let handedOver: NotificationTarget | null | undefined;
let inFlight = 0;
let latest = 0;

/** Null when no chat is on screen. Fails when the native service does. */
export async function setOpenNotificationThread(target: NotificationTarget | null): Promise<void> {
  openTarget = target;
  const isKnown =
    handedOver !== undefined &&
    handedOver?.botId === target?.botId &&
    handedOver?.threadId === target?.threadId;
  if (inFlight === 0 && isKnown) return;

  latest += 1;
  const own = latest;
  inFlight += 1;
  try {
    await notificationService()?.setOpenThread(target?.botId ?? null, target?.threadId ?? null);
    if (own === latest) handedOver = target;
  } catch (error) {
    handedOver = undefined;
    throw error;
  } finally {
    inFlight -= 1;
  }
}

import { useEffect } from "react";
import { loadSessionToken } from "#client/session/session.ts";
import { type NotificationResponse, notifications } from "#platform/device/notifications.ts";
import { openChat } from "../frame/open-chat.ts";
import { notificationResponseRoute } from "./notification-target.ts";

/** The system reports a tap twice, and a notification may be delivered again under its old id. */
const opened = new Set<string>();

function occurrence({ id, data }: NotificationResponse): string {
  const deliveryId = data?.["deliveryId"];
  const delivery = typeof deliveryId === "string" ? deliveryId.trim() : "";
  return id && delivery ? `${id}\0${delivery}` : id;
}

function forgetRemembered(key: string) {
  const remembered = notifications.lastResponse();
  if (remembered && occurrence(remembered) === key) notifications.clearLastResponse();
}

/** True when it opened a chat. Never fails. */
export async function openNotificationResponse(
  response: NotificationResponse | null,
): Promise<boolean> {
  const key = response ? occurrence(response) : "";
  if (!response || !key || opened.has(key)) return false;
  const target = notificationResponseRoute(response);
  if (!target) return false;
  opened.add(key);
  try {
    const isSignedIn = (await loadSessionToken()) !== "";
    if (isSignedIn) {
      openChat(target.params);
    } else {
      opened.delete(key);
    }
    forgetRemembered(key);
    return isSignedIn;
  } catch {
    opened.delete(key);
    return false;
  }
}

/** Also opens the tap that started the app, once there are screens to open it in. */
export function useNotificationResponses(isReady: boolean): void {
  useEffect(() => {
    if (!isReady) return undefined;
    const stop = notifications.onResponse((response) => void openNotificationResponse(response));
    void openNotificationResponse(notifications.lastResponse());
    return stop;
  }, [isReady]);
}

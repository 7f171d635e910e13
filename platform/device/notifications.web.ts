import type { DeviceNotifications } from "./notifications.ts";

export type * from "./notifications.ts";

/** A page gets no push. Its unread chats stand in the tab's title. */
export const notifications: DeviceNotifications = {
  permission: async () => "undetermined",
  requestPermission: async () => false,
  openSettings: async () => {},
  setForegroundHandler() {},
  shown: async () => [],
  dismiss: async () => {},
  pushToken: async () => null,
  setBadgeCount: async (count) => countInTitle(count),
  clear: async () => void countInTitle(0),
  lastResponse: () => null,
  clearLastResponse() {},
  onResponse: () => () => {},
};

export const hasNotificationSettings: boolean = false;

function countInTitle(count: number): boolean {
  if (typeof document !== "object") return false;
  const title = document.title.replace(/^\(\d+\) /, "");
  document.title = count > 0 ? `(${count}) ${title}` : title;
  return true;
}

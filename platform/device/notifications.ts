import * as Notifications from "expo-notifications";
import { Linking } from "react-native";
import { secureStore } from "#platform/device/secure-store.ts";

export type NotificationData = Record<string, unknown>;

export interface ShownNotification {
  id: string;
  data: NotificationData | null;
}

/** The user pressed a notification, or one of its buttons. */
export interface NotificationResponse {
  id: string;
  data: NotificationData | null;
  /** False for one of its buttons. */
  isDefaultAction: boolean;
}

export interface DeviceNotifications {
  permission(): Promise<"granted" | "denied" | "undetermined">;
  /** Asks the user, unless the system has decided that it was asked often enough. */
  requestPermission(): Promise<boolean>;
  /** Opens the system's page about the app, where the person can allow them. */
  openSettings(): Promise<void>;
  /** Decides whether one that arrives while the app is open is shown. */
  setForegroundHandler(shows: (data: NotificationData | null) => boolean): void;
  shown(): Promise<ShownNotification[]>;
  dismiss(id: string): Promise<void>;
  /** By which the push service finds this device. */
  pushToken(projectId: string): Promise<string | null>;
  /** False when the launcher shows no count. */
  setBadgeCount(count: number): Promise<boolean>;
  /** Takes away the count, and every notification of the app. */
  clear(): Promise<void>;
  /** The last one, also from before the start, until it is cleared. */
  lastResponse(): NotificationResponse | null;
  clearLastResponse(): void;
  onResponse(listener: (response: NotificationResponse) => void): () => void;
}

export const notifications: DeviceNotifications = {
  async permission() {
    const { granted, status } = await Notifications.getPermissionsAsync();
    return granted
      ? "granted"
      : status === Notifications.PermissionStatus.DENIED
        ? "denied"
        : "undetermined";
  },
  requestPermission: async () => (await Notifications.requestPermissionsAsync()).granted,
  openSettings: () => Linking.openSettings(),
  setForegroundHandler(shows) {
    Notifications.setNotificationHandler({
      async handleNotification({ request }) {
        const isShown = shows(request.content.data ?? null);
        return {
          shouldShowBanner: isShown,
          shouldShowList: isShown,
          shouldPlaySound: false,
          shouldSetBadge: false,
        };
      },
    });
  },
  async shown() {
    const presented = await Notifications.getPresentedNotificationsAsync();
    return presented.map(({ request }) => ({
      id: request.identifier,
      data: request.content.data ?? null,
    }));
  },
  dismiss: (id) => Notifications.dismissNotificationAsync(id),
  pushToken: async (projectId) =>
    (await Notifications.getExpoPushTokenAsync({ projectId })).data || null,
  // The library never tells a launcher of a count of 0: any number would stay on the icon for good.
  setBadgeCount: async () => false,
  async clear() {
    // It takes a count of 0 for the wish to have no notifications.
    await Notifications.setBadgeCountAsync(0);
  },
  lastResponse() {
    const response = Notifications.getLastNotificationResponse();
    return response && !clearedTaps().includes(nameOf(response)) ? plain(response) : null;
  },
  clearLastResponse() {
    const response = Notifications.getLastNotificationResponse();
    Notifications.clearLastNotificationResponse();
    if (!response) return;
    const taps = [nameOf(response), ...clearedTaps()].slice(0, MAX_CLEARED);
    secureStore.write(CLEARED_KEY, taps.join("\n")).catch(() => {});
  },
  onResponse(listener) {
    const subscription = Notifications.addNotificationResponseReceivedListener((response) =>
      listener(plain(response)),
    );
    return () => subscription.remove();
  },
};

const CLEARED_KEY = "velmorix.cleared_taps";
const MAX_CLEARED = 50;

/**
 * An app that Android has ended in the background comes back with the tap that once started it, however
 * often that happens. The library clears it only for as long as the app runs.
 */
function clearedTaps(): string[] {
  try {
    return secureStore.readNow(CLEARED_KEY)?.split("\n") ?? [];
  } catch {
    return [];
  }
}

/** With the date, since a chat's next notification may come under the id of its last one. */
const nameOf = ({ notification: { request, date } }: Notifications.NotificationResponse) =>
  `${request.identifier} ${date}`;

function plain(response: Notifications.NotificationResponse): NotificationResponse {
  const { request } = response.notification;
  return {
    id: request.identifier,
    data: request.content.data ?? null,
    isDefaultAction: response.actionIdentifier === Notifications.DEFAULT_ACTION_IDENTIFIER,
  };
}

export const hasNotificationSettings: boolean = true;

import { requireOptionalNativeModule } from "expo";

/** The app's own native parts, which are built with the phone's app and may be missing. */
export interface LiveNotificationSettings {
  liveConnection: boolean;
  messages: boolean;
  scheduledTasks: boolean;
  needsAttention: boolean;
}

export interface NotificationService {
  getSettings(): Promise<LiveNotificationSettings>;
  setSettings(
    settings: LiveNotificationSettings,
    apiBase: string,
    token: string,
    spaceId: string,
    locale: string,
  ): Promise<void>;
  resume(apiBase: string, token: string, spaceId: string, locale: string): Promise<void>;
  stop(sessionCleared: boolean): Promise<void>;
  setOpenThread(botId: string | null, threadId: string | null): Promise<void>;
  openSettings(): Promise<void>;
  canPostPromotedNotifications(): Promise<boolean>;
  hasPromotedSettings?(): boolean;
  openPromotedSettings(): Promise<void>;
  /** Keeps a voice call alive while the app is in the background. True once it does. */
  startCall(botName: string): Promise<boolean>;
  stopCall(): Promise<void>;
}

export interface NetworkCache {
  clear(): void;
}

export const notificationService = (): NotificationService | null =>
  requireOptionalNativeModule<NotificationService>("VelmorixNotifications");

export const networkCache = (): NetworkCache | null =>
  requireOptionalNativeModule<NetworkCache>("VelmorixNetworkCache");

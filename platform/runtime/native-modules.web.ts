import type { NetworkCache, NotificationService } from "./native-modules.ts";

export type * from "./native-modules.ts";

export const notificationService = (): NotificationService | null => null;
export const networkCache = (): NetworkCache | null => null;

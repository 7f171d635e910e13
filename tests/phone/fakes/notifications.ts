import { fake } from "../device.ts";

/** Nobody has been asked yet, and none is shown. */
export const notifications = fake((device) => {
  const permission = { status: "undetermined", granted: false, canAskAgain: true };
  device.expoModule("ExpoNotificationPermissionsModule", {
    getPermissionsAsync: () => device.soon(permission),
    requestPermissionsAsync: () =>
      device.soon(Object.assign(permission, { status: "granted", granted: true })),
  });
  device.expoModule("ExpoNotificationPresenter", {
    getPresentedNotificationsAsync: () => device.soon([]),
  });
});

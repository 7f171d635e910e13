import { fake } from "../device.ts";

/** Nobody has been asked yet, and none is shown. `setup.tapped` is the one that started the app. */
export const notifications = fake((device) => {
  let last = device.setup.tapped && {
    actionIdentifier: "expo.modules.notifications.actions.DEFAULT",
    notification: device.setup.tapped,
  };
  device.expoModule("ExpoNotificationsEmitter", {
    getLastNotificationResponse: () => last,
    clearLastNotificationResponse: () => void (last = null),
  });
  // Since Android 13 it is denied from the start.
  const permission = { status: "denied", granted: false, canAskAgain: true };
  device.expoModule("ExpoNotificationPermissionsModule", {
    getPermissionsAsync: () => device.soon(permission),
    requestPermissionsAsync: () =>
      device.soon(Object.assign(permission, { status: "granted", granted: true })),
  });
  device.expoModule("ExpoNotificationPresenter", {
    getPresentedNotificationsAsync: () => device.soon([]),
  });
});

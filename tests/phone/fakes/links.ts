import { fake } from "../device.ts";

/** Addresses that come in, and those that the app has handed to other programs. */
export const links = fake((device) => {
  const opened: string[] = [];
  const linking = device.expoModule("ExpoLinking", { getLinkingURL: () => device.setup.link });
  device.nativeModule("IntentAndroid", {
    getInitialURL: () => device.soon(device.setup.link),
    canOpenURL: () => device.soon(true),
    openURL(url: string) {
      opened.push(url);
      return device.soon(true);
    },
  });
  // A custom tab answers at once. Where a sign-in in it leads back to arrives as a link.
  device.expoModule("ExpoWebBrowser", {
    openBrowserAsync(url: string) {
      opened.push(url);
      return device.soon({ type: "opened" });
    },
  });

  function receive(url: string) {
    linking.emit("onURLReceived", { url });
    device.emit("url", { url });
  }

  return { opened, receive };
});

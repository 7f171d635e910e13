import { fake } from "../device.ts";

/** The files that the app has handed to the share sheet. */
export const sharing = fake((device) => {
  const shared: { uri: string; mimeType?: string }[] = [];
  device.expoModule("ExpoSharing", {
    isAvailableAsync: undefined, // Android has no such function, which the library takes for yes
    async shareAsync(uri: string, { mimeType }: { mimeType?: string }) {
      if (!uri.startsWith("file://")) throw new Error("Only local file URLs are supported");
      shared.push({ uri, mimeType });
    },
  });
  return shared;
});

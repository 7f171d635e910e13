/*
 * Keeps the clipboard in one object, which the app's calls read and replace and which a test gets
 * as it is.
 */
import { fake } from "../device.ts";

export const clipboard = fake((device) => {
  const held = { text: "", isSensitive: false };
  device.expoModule("ExpoClipboard", {
    getStringAsync: () => device.soon(held.text),
    setStringAsync(text: string, { isSensitive = false }: { isSensitive?: boolean }) {
      Object.assign(held, { text, isSensitive });
      return device.soon(true);
    },
  });
  return held;
});

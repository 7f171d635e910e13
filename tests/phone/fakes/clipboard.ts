import { fake } from "../device.ts";

export const clipboard = fake((device) => {
  const held = { text: "" };
  device.expoModule("ExpoClipboard", {
    getStringAsync: () => device.soon(held.text),
    setStringAsync(text: string) {
      held.text = text;
      return device.soon(true);
    },
  });
  return held;
});

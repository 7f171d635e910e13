import type { DeviceLocale } from "./locale.ts";
import { pageStorage } from "./page-storage.ts";

export type * from "./locale.ts";

const root = typeof document === "undefined" ? undefined : document.documentElement;

/** Like a phone, which remembers it from one start of the app to the next. */
const key = "right-to-left";
if (root && pageStorage.getItem(key)) root.dir = "rtl";

export const deviceLocale: DeviceLocale = {
  languages: () => [...(globalThis.navigator?.languages ?? [])],
  isRightToLeft: () => root?.dir === "rtl",
  forceRightToLeft(rightToLeft) {
    if (!root) return;
    root.dir = rightToLeft ? "rtl" : "ltr";
    if (rightToLeft) pageStorage.setItem(key, "1");
    else pageStorage.removeItem(key);
  },
  speakAs(languageTag) {
    if (root) root.lang = languageTag;
  },
};

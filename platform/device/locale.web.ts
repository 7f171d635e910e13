import type { DeviceLocale } from "./locale.ts";

export type * from "./locale.ts";

const root = typeof document === "undefined" ? undefined : document.documentElement;

/** Like a phone, which remembers it from one start of the app to the next. */
const key = "right-to-left";
if (root && localStorage.getItem(key)) root.dir = "rtl";

export const deviceLocale: DeviceLocale = {
  languages: () => [...(globalThis.navigator?.languages ?? [])],
  isRightToLeft: () => root?.dir === "rtl",
  forceRightToLeft(rightToLeft) {
    if (!root) return;
    root.dir = rightToLeft ? "rtl" : "ltr";
    if (rightToLeft) localStorage.setItem(key, "1");
    else localStorage.removeItem(key);
  },
  speakAs(languageTag) {
    if (root) root.lang = languageTag;
  },
};

import type { DeviceLocale } from "./locale.ts";

export type * from "./locale.ts";

/** A page is laid out from left to right until it says otherwise itself. */
export const deviceLocale: DeviceLocale = {
  languages: () => [...(globalThis.navigator?.languages ?? [])],
  isRightToLeft: () => globalThis.document?.documentElement.dir === "rtl",
  forceRightToLeft(rightToLeft) {
    if (typeof document === "object") document.documentElement.dir = rightToLeft ? "rtl" : "ltr";
  },
};

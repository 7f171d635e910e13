import { Appearance } from "react-native";
import type { DeviceColorScheme } from "./color-scheme.ts";

export type * from "./color-scheme.ts";

export const deviceColorScheme: DeviceColorScheme = {
  current: () => Appearance.getColorScheme(),
  /** The browser's own parts of the page: scroll bars, form controls, the colour behind everything. */
  override(scheme) {
    if (typeof document === "undefined") return;
    document.documentElement.style.colorScheme = scheme === "auto" ? "light dark" : scheme;
  },
  onChange: (listener) => void Appearance.addChangeListener(listener),
};

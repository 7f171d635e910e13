import { Appearance } from "react-native";
import type { ColorScheme } from "./overlay-look.ts";

export interface DeviceColorScheme {
  /** The scheme in force; null when the device names none. */
  current(): ColorScheme | null;
  /** Draws the system's own views (dialogs, pickers, keyboard) in this scheme; "auto" follows the device. */
  override(scheme: ColorScheme | "auto"): void;
  onChange(listener: () => void): void;
}

export const deviceColorScheme: DeviceColorScheme = {
  current: () => Appearance.getColorScheme(),
  override: (scheme) => Appearance.setColorScheme(scheme),
  onChange: (listener) => void Appearance.addChangeListener(listener),
};

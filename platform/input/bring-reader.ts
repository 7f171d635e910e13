import type { ComponentRef } from "react";
import { AccessibilityInfo, type View } from "react-native";

/**
 * Takes a screen reader to a view that has come at the person's wish, and on a page the focus. A phone's
 * screen reader stops only at what is `accessible`.
 */
export const bringReader = (view: ComponentRef<typeof View>): void =>
  AccessibilityInfo.sendAccessibilityEvent(view, "focus");

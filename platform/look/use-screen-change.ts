import type { ComponentRef, RefObject } from "react";
import type { View } from "react-native";

/**
 * Fades from a screen that closes to the next one. What it returns goes onto the screen's view. A
 * phone moves its screens by itself.
 */
export const useScreenChange = (
  _isOpen: boolean,
): RefObject<ComponentRef<typeof View> | null> | undefined => undefined;

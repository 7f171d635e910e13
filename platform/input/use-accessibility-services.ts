import { useSyncExternalStore } from "react";
import { AccessibilityInfo } from "react-native";
import { createStore } from "#shared/state/store.ts";

const isRunning = createStore(false);

AccessibilityInfo.addEventListener("accessibilityServiceChanged", isRunning.set);
AccessibilityInfo.isAccessibilityServiceEnabled().then(isRunning.set, () => {});

/**
 * Whether a screen reader, a switch or the like may ask what can be done with a thing on screen.
 * Lists of actions that take time to make are made only then.
 */
export const useAccessibilityServices = (): boolean =>
  useSyncExternalStore(isRunning.subscribe, isRunning.read);

const isReading = createStore(false);

AccessibilityInfo.addEventListener("screenReaderChanged", isReading.set);
AccessibilityInfo.isScreenReaderEnabled().then(isReading.set, () => {});

/** Whether the screen is read out. A service may also be a password manager. */
export const useScreenReader = (): boolean =>
  useSyncExternalStore(isReading.subscribe, isReading.read);

/** Without them, a menu has to offer what a view lists in `accessibilityActions`. */
export const hasAccessibilityActions: boolean = true;

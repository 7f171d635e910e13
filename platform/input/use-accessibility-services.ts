import { useSyncExternalStore } from "react";
import { AccessibilityInfo } from "react-native";

let isRunning = false;
const listeners = new Set<() => void>();

function setRunning(running: boolean) {
  isRunning = running;
  for (const listener of listeners) listener();
}

AccessibilityInfo.addEventListener("accessibilityServiceChanged", setRunning);
AccessibilityInfo.isAccessibilityServiceEnabled().then(setRunning, () => {});

function subscribe(listener: () => void) {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

/**
 * Whether a screen reader, a switch or the like may ask what can be done with a thing on screen.
 * Lists of actions that take time to make are made only then.
 */
export const useAccessibilityServices = (): boolean =>
  useSyncExternalStore(subscribe, () => isRunning);

import { useSyncExternalStore } from "react";
import { AccessibilityInfo } from "react-native";
import { createStore } from "#shared/state/store.ts";

const isReduced = createStore(false);

AccessibilityInfo.addEventListener("reduceMotionChanged", isReduced.set);
AccessibilityInfo.isReduceMotionEnabled().then(isReduced.set, () => {});

/** Whether the person has asked the system for less motion. */
export const useReducedMotion = (): boolean =>
  useSyncExternalStore(isReduced.subscribe, isReduced.read);

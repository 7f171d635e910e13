/*
 * Finds out where the thread's container begins in the window, so that room can be made for the
 * keyboard. `createMeasuring` keeps the ref, the counter and the timers outside React's state; the
 * hook makes one such object, starts it when the screen gains focus and ends it when focus is
 * lost. Layout, focus, inset, keyboard and window changes all lead to a new measurement, and just
 * the newest one reaches the state.
 */
import { useFocusEffect } from "expo-router";
import { type ComponentRef, type RefObject, useCallback, useEffect, useState } from "react";
import { Dimensions, Keyboard, type View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { KeyboardEvents } from "#platform/input/keyboard.tsx";
import { appState } from "#platform/runtime/app-state.ts";

const ANSWER_WITHIN_MS = 250;
/** By then the keyboard and the window have come to rest. */
const SETTLED_AFTER_MS = 350;
const MEASURE_EVERY_MS = 5000;

export interface KeyboardOffsetOptions {
  os: string;
  floatingHeader: boolean;
  nativeHeaderHeight: number;
  measuredOffset: number;
}

/** How far below the window's top the view begins that makes room for the keyboard. */
export function threadKeyboardOffset({
  os,
  floatingHeader,
  nativeHeaderHeight,
  measuredOffset,
}: KeyboardOffsetOptions): number {
  // With a measured offset of 80 and a native header of 96, Android gets 80 and iOS gets 96, or 0
  // under a floating header. Other platforms get 0.
  if (os === "android") return measuredOffset;
  return os === "ios" && !floatingHeader ? nativeHeaderHeight : 0;
}

type ContainerView = ComponentRef<typeof View>;

export interface KeyboardLayout {
  container: RefObject<ContainerView | null>;
  offset: number;
  onLayout: () => void;
  onFocus: () => void;
}

/** Where the view stands in the window; nothing when the platform has no good answer in time. */
const measureTop = (view: ContainerView | null): Promise<number | undefined> =>
  new Promise((resolve) => {
    if (!view) {
      resolve(undefined);
      return;
    }
    // A promise settles once: if the view answers first this changes nothing, and if this comes
    // first the late answer is ignored.
    setTimeout(resolve, ANSWER_WITHIN_MS, undefined);
    try {
      view.measureInWindow((_x, y, _width, height) =>
        resolve(height > 0 && Number.isFinite(y) ? y : undefined),
      );
    } catch {
      resolve(undefined);
    }
  });

/** Measures the container, which stands below a header or in a split window. */
function createMeasuring(show: (top: number) => void) {
  const container: RefObject<ContainerView | null> = { current: null };
  let isFocused = false;
  let latest = 0;
  let later: ReturnType<typeof setTimeout> | undefined;

  async function measure() {
    latest += 1;
    // The number is taken before the wait. If measurement 2 starts while 1 is still waiting, 1
    // finds `latest` at 2 and shows nothing.
    const own = latest;
    const top = await measureTop(container.current);
    if (top !== undefined && isFocused && own === latest) show(top);
  }

  function measureAgain() {
    // Measures now and once more at rest. Each new event puts the second one off, so a burst ends
    // in a single late measurement.
    void measure();
    clearTimeout(later);
    later = setTimeout(() => void measure(), SETTLED_AFTER_MS);
  }

  return {
    container,
    measureAgain: () => (isFocused ? measureAgain() : undefined),
    /** Returns what ends it. */
    start() {
      isFocused = true;
      measureAgain();
      // Calls `measure` itself, since `measureAgain` would reset the settling timer.
      const timer = setInterval(
        () => (appState.current() === "active" ? void measure() : undefined),
        MEASURE_EVERY_MS,
      );
      const subscriptions = [
        Keyboard.addListener("keyboardWillShow", measureAgain),
        Keyboard.addListener("keyboardDidShow", measureAgain),
        Keyboard.addListener("keyboardDidHide", measureAgain),
        KeyboardEvents.addListener("keyboardDidShow", measureAgain),
        KeyboardEvents.addListener("keyboardDidHide", measureAgain),
        Dimensions.addEventListener("change", measureAgain),
        { remove: appState.onChange(measureAgain) },
      ];
      return () => {
        isFocused = false;
        // Makes a measurement still under way outdated, even if the screen regains focus before it
        // answers.
        latest += 1;
        clearInterval(timer);
        clearTimeout(later);
        for (const subscription of subscriptions) subscription.remove();
      };
    },
  };
}

/** Keeps the list and the composer above the keyboard. */
export function useKeyboardLayout(): KeyboardLayout {
  const [offset, setOffset] = useState(0);
  // Made once in the initializer, because the effects below depend on these functions: new ones at
  // each render would end and restart the listening.
  const [{ container, measureAgain, start }] = useState(() => createMeasuring(setOffset));
  const { top, right, bottom, left } = useSafeAreaInsets();
  useFocusEffect(useCallback(() => start(), [start]));
  // The insets aren't read here; they are listed so that a change in them measures again.
  useEffect(() => measureAgain(), [measureAgain, top, right, bottom, left]);
  return { container, offset, onLayout: measureAgain, onFocus: measureAgain };
}

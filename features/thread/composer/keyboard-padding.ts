import { interpolate, useAnimatedStyle, useSharedValue } from "react-native-reanimated";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import {
  KeyboardController,
  type NativeEvent,
  useKeyboardHandler,
} from "#platform/input/keyboard.tsx";

/** Above an open keyboard. */
const ABOVE_KEYBOARD = 12;

export const restingPadding = (bottomInset: number) => Math.max(bottomInset + 12, 24);

/** Shrinks with each frame in which the keyboard rises, without a drawing of React's. */
export function useKeyboardPadding() {
  const resting = restingPadding(useSafeAreaInsets().bottom);
  const progress = useSharedValue(KeyboardController.isVisible() ? 1 : 0);
  const follow = (event: NativeEvent) => {
    "worklet";
    progress.set(event.progress);
  };
  useKeyboardHandler({ onMove: follow, onInteractive: follow, onEnd: follow }, []);
  return useAnimatedStyle(() => ({
    paddingBottom: interpolate(progress.get(), [0, 1], [resting, ABOVE_KEYBOARD]),
  }));
}

import type { ReactNode } from "react";
import { type LayoutChangeEvent, View } from "react-native";
import { GestureDetector } from "react-native-gesture-handler";
import Animated from "react-native-reanimated";
import { useHeldTouch } from "#platform/input/use-held-touch.ts";
import { useThemedStyles } from "#ui/theme/appearance.ts";
import { createHomeStyles } from "../styles.ts";
import { type PinnedLiftHandlers, usePinnedLift } from "./use-pinned-lift.ts";

export interface PinnedSlotProps {
  movable: boolean;
  handlers: PinnedLiftHandlers;
  onLayout: ((event: LayoutChangeEvent) => void) | undefined;
  /** `endsDrag` tells a press from the end of a drag, which a browser reports as one. */
  children: (isLifted: boolean, endsDrag: () => boolean) => ReactNode;
}

/** The place of one tile, out of which it can be lifted. */
export function PinnedSlot({ movable, handlers, onLayout, children }: PinnedSlotProps) {
  const styles = useThemedStyles(createHomeStyles);
  const { pan, style, isLifted, endsDrag } = usePinnedLift(movable, handlers);
  const heldTouch = useHeldTouch(isLifted);
  return (
    <GestureDetector gesture={pan}>
      <Animated.View
        onLayout={onLayout}
        style={[styles.pinnedSlot, { zIndex: isLifted ? 1 : 0 }, style]}
      >
        <View ref={heldTouch}>{children(isLifted, endsDrag)}</View>
      </Animated.View>
    </GestureDetector>
  );
}

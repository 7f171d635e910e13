/*
 * Chooses the slot for a pinned tile: a plain view, or a movable one whose code is loaded on
 * demand. `StillSlot` is also what `later` is given to go with the loading slot.
 */
import { View } from "react-native";
import { watchPresses } from "#platform/input/watch-presses.ts";
import { beforeExtraScript } from "#platform/runtime/at-rest.ts";
import { later } from "#ui/frame/later.tsx";
import { useThemedStyles } from "#ui/theme/appearance.ts";
import { createHomeStyles } from "../styles.ts";
import type { PinnedSlotProps } from "./pinned-slot.tsx";

/**
 * Reports no lift and no drag end, so a press here counts as a press.
 */
function StillSlot({ onLayout, children }: PinnedSlotProps) {
  const styles = useThemedStyles(createHomeStyles);
  return (
    <View onLayout={onLayout} style={styles.pinnedSlot}>
      {children(false, () => false)}
    </View>
  );
}

/** Gestures and their animation are heavy: they come where a tile can be moved, after the first look. */
const MovableSlot = later(async () => {
  const untilReleased = watchPresses();
  await beforeExtraScript();
  return (await import("./pinned-slot.tsx").finally(untilReleased)).PinnedSlot;
}, StillSlot);

export const PinnedSlot = (props: PinnedSlotProps) =>
  props.movable ? <MovableSlot {...props} /> : <StillSlot {...props} />;

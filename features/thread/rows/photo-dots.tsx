/*
 * Draws three dots whose opacity follows one shared clock. `PhotoDots` runs the clock and hands it
 * to each dot, which works out its own opacity from its slot, so the three can't drift apart.
 */
import { useEffect } from "react";
import { StyleSheet, View } from "react-native";
import Animated, {
  cancelAnimation,
  Easing,
  type SharedValue,
  useAnimatedStyle,
  useReducedMotion,
  useSharedValue,
  withTiming,
} from "react-native-reanimated";
import { avatarPhotoDot } from "#shared/avatars/photo-dot.ts";
import { useMobileTokens } from "#ui/theme/appearance.ts";

const DAY_MS = 86_400_000;

export interface PhotoDotsProps {
  typing: boolean;
  paused: boolean;
}

/** Stands in for a face where the bot has a photo, which can't move. */
export function PhotoDots({ typing, paused }: PhotoDotsProps) {
  const { mutedForeground } = useMobileTokens();
  const still = useReducedMotion();
  const clock = useSharedValue(0);
  // The clock gains a day's worth of milliseconds over one day at an even pace, which makes its
  // value a count of milliseconds. Cancelling leaves the value where it is, and the next run
  // starts from there: paused at 5,000, it then heads for 86,405,000, and the dots go on without a
  // leap.
  useEffect(() => {
    if (still || paused) return undefined;
    const end = clock.get() + DAY_MS;
    clock.set(withTiming(end, { duration: DAY_MS, easing: Easing.linear }));
    return () => cancelAnimation(clock);
  }, [clock, still, paused]);
  const dot = { clock, typing, still, color: mutedForeground };
  return (
    <View aria-hidden importantForAccessibility="no-hide-descendants" style={styles.dots}>
      <PhotoDot slot={0} {...dot} />
      <PhotoDot slot={1} {...dot} />
      <PhotoDot slot={2} {...dot} />
    </View>
  );
}

interface PhotoDotProps {
  slot: 0 | 1 | 2;
  /** Milliseconds. */
  clock: SharedValue<number>;
  typing: boolean;
  still: boolean;
  color: string;
}

function PhotoDot({ slot, clock, typing, still, color }: PhotoDotProps) {
  // With reduced motion the opacity is fixed, and neither the clock nor `typing` has a say in it.
  const pulse = useAnimatedStyle(() => ({
    opacity: still ? 0.6 : avatarPhotoDot(slot, clock.get(), typing),
  }));
  return <Animated.View style={[styles.dot, { backgroundColor: color }, pulse]} />;
}

const styles = StyleSheet.create({
  dots: {
    width: 28,
    height: 28,
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "center",
    gap: 4,
  },
  dot: { width: 6, height: 6, borderRadius: 3 },
});

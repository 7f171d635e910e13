/*
 * Draws three dots that pulse while a bot is busy, or rest at one opacity when the user wants less
 * motion. A single clock drives them all, and each dot works out its opacity from that clock and
 * its slot, so they can't drift apart.
 */
import { StyleSheet, View } from "react-native";
import Animated, { type SharedValue, useAnimatedStyle } from "react-native-reanimated";
import { useAvatarClock } from "#features/avatars/use-avatar-clock.ts";
import { useReducedMotion } from "#platform/look/use-reduced-motion.ts";
import { avatarPhotoDot, type DotSlot } from "#shared/avatars/life/dots.ts";
import { useMobileTokens } from "#ui/theme/appearance.ts";

export interface PhotoDotsProps {
  typing: boolean;
  paused: boolean;
}

/** Stands in for a face where the bot has a photo, which can't move. */
export function PhotoDots({ typing, paused }: PhotoDotsProps) {
  const { mutedForeground } = useMobileTokens();
  const still = useReducedMotion();
  // The clock is asked to run only when motion is welcome and the dots aren't paused.
  const clock = useAvatarClock(!still && !paused).seconds;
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
  slot: DotSlot;
  /** Seconds. */
  clock: SharedValue<number>;
  typing: boolean;
  still: boolean;
  color: string;
}

function PhotoDot({ slot, clock, typing, still, color }: PhotoDotProps) {
  // Reads the shared value inside the animated style, so a tick doesn't render the component
  // again. Seconds are multiplied for the curve: 1.5 becomes 1500.
  const pulse = useAnimatedStyle(() => ({
    opacity: still ? 0.6 : avatarPhotoDot(slot, clock.get() * 1000, typing),
  }));
  return <Animated.View style={[styles.dot, { backgroundColor: color }, pulse]} />;
}

/**
 * Three dots of 6 and two gaps of 4 take 26, which fits the box of 28.
 */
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

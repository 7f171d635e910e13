import { StyleSheet, View } from "react-native";
import Animated, {
  type DerivedValue,
  useAnimatedStyle,
  useDerivedValue,
} from "react-native-reanimated";
import { AVATAR_TYPING_DOTS, avatarThinkingDot, type DotSlot } from "#shared/avatars/life/dots.ts";
import { AVATAR_MOTION_UNITS } from "#shared/avatars/life/frame.ts";
import type { AvatarLife } from "./use-life.ts";

interface ThinkingDotsProps {
  color: string;
  size: number;
  life: AvatarLife;
}

/** What an avatar turns into while its bot writes. Until then they are invisible. */
export function ThinkingDots({ color, size, life: { seconds, morph } }: ThinkingDotsProps) {
  // Invisible dots get no new time, and so no new style for every frame.
  const time = useDerivedValue(() => (morph.get() > 0 ? seconds.get() : 0));
  const dot = { color, size, time, morph };
  return (
    <View style={styles.dots}>
      <Dot slot={0} {...dot} />
      <Dot slot={1} {...dot} />
      <Dot slot={2} {...dot} />
    </View>
  );
}

interface DotProps extends Pick<ThinkingDotsProps, "color" | "size"> {
  slot: DotSlot;
  time: DerivedValue<number>;
  morph: AvatarLife["morph"];
}

const largest = AVATAR_TYPING_DOTS.radius + AVATAR_TYPING_DOTS.lead;

/** It has its largest size and is scaled down: a new width would need a new layout. */
function Dot({ slot, color, size, time, morph }: DotProps) {
  const unit = size / AVATAR_MOTION_UNITS;
  const pulse = useAnimatedStyle(() => {
    const { x, y, radius, opacity } = avatarThinkingDot(slot, time.get(), morph.get());
    return {
      opacity,
      transform: [{ translateX: x * unit }, { translateY: y * unit }, { scale: radius / largest }],
    };
  });
  const side = 2 * largest * unit;
  return (
    <Animated.View
      style={[styles.dot, { width: side, height: side, backgroundColor: color }, pulse]}
    />
  );
}

const styles = StyleSheet.create({
  dots: {
    position: "absolute",
    inset: 0,
    alignItems: "center",
    justifyContent: "center",
    pointerEvents: "none",
  },
  dot: { position: "absolute", borderRadius: 100 },
});

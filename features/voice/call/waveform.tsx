import { useEffect } from "react";
import { StyleSheet, View } from "react-native";
import Animated, {
  cancelAnimation,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withRepeat,
  withSequence,
  withTiming,
} from "react-native-reanimated";
import { useReducedMotion } from "#platform/look/use-reduced-motion.ts";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import type { CallPhase } from "./call-store.ts";

const barHeights = [9, 15, 21, 15, 9];
const REST_SCALE = 0.35;
const STAGGER_MS = 90;

/** Moves slowly while the call listens and quickly while the bot speaks. */
export function Waveform({ phase }: { phase: CallPhase }) {
  const isStill = useReducedMotion() || phase === "thinking";
  const halfBeat = phase === "speaking" ? 300 : 600;
  return (
    <View aria-hidden style={styles.bars}>
      {barHeights.map((height, index) => (
        <Bar
          key={index}
          height={height}
          delay={index * STAGGER_MS}
          halfBeat={isStill ? undefined : halfBeat}
        />
      ))}
    </View>
  );
}

interface BarProps {
  height: number;
  delay: number;
  /** How long it takes to grow, and to shrink. Without it, the bar rests. */
  halfBeat: number | undefined;
}

function Bar({ height, delay, halfBeat: duration }: BarProps) {
  const { foreground, mutedForeground } = useMobileTokens();
  const scale = useSharedValue(REST_SCALE);
  useEffect(() => {
    scale.set(REST_SCALE);
    if (duration === undefined) return undefined;
    const grow = withDelay(delay, withTiming(1, { duration }));
    scale.set(withRepeat(withSequence(grow, withTiming(REST_SCALE, { duration })), -1));
    return () => cancelAnimation(scale);
  }, [scale, delay, duration]);
  const scaled = useAnimatedStyle(() => ({ transform: [{ scaleY: scale.get() }] }));
  const backgroundColor = duration === undefined ? mutedForeground : foreground;
  return <Animated.View style={[styles.bar, { height, backgroundColor }, scaled]} />;
}

const styles = StyleSheet.create({
  bars: { flex: 1, flexDirection: "row", alignItems: "center", justifyContent: "center", gap: 3 },
  bar: { width: 3, borderRadius: 2 },
});

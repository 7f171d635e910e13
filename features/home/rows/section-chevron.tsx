/*
 * Draws the chevron of a section heading and turns it a quarter when the section opens or closes.
 * The effect hands each later change of the target to an animation, which asks for the reduced
 * motion setting before it starts.
 */
import { useEffect, useRef, useState } from "react";
import { AccessibilityInfo, Animated, Easing } from "react-native";
import { deviceLocale } from "#platform/device/locale.ts";
import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";

/** Points to the end of the line while the section is collapsed, and else down. */
export function SectionChevron({ collapsed }: { collapsed: boolean }) {
  const target = collapsed ? 0 : 1;
  const [turn] = useState(() => new Animated.Value(target));
  // The value already starts at its target, so the effect's first run has nothing to animate.
  const isFirst = useRef(true);
  useEffect(() => {
    if (isFirst.current) isFirst.current = false;
    else void turnTo(turn, target);
  }, [turn, target]);
  // Right to left, the glyph points left, and a counterclockwise quarter brings it down.
  const downwards = deviceLocale.isRightToLeft() ? "-90deg" : "90deg";
  const rotate = turn.interpolate({ inputRange: [0, 1], outputRange: ["0deg", downwards] });
  return (
    <Animated.View style={{ transform: [{ rotate }] }}>
      <ForwardChevron />
    </Animated.View>
  );
}

async function turnTo(turn: Animated.Value, toValue: number) {
  // A failed query counts as motion allowed; a duration of 0 still reaches the target.
  const isReduced = await AccessibilityInfo.isReduceMotionEnabled().catch(() => false);
  const duration = isReduced ? 0 : 220;
  const easing = Easing.out(Easing.cubic);
  Animated.timing(turn, { toValue, duration, easing, useNativeDriver: false }).start();
}

export function ForwardChevron() {
  const { faintForeground } = useMobileTokens();
  const glyph = deviceLocale.isRightToLeft() ? "chevron-back" : "chevron-forward";
  return <NativeSymbol ios="chevron.forward" android={glyph} size={12} color={faintForeground} />;
}

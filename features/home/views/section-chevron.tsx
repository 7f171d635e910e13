/*
 * Draws two small chevrons that follow the reading direction of the device: one that turns as a
 * section opens or collapses, and a still one that points forward.
 */
import { useEffect } from "react";
import Animated, {
  Easing,
  ReduceMotion,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from "react-native-reanimated";
import { deviceLocale } from "#platform/locale.ts";
import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";

const turn = {
  duration: 220,
  easing: Easing.out(Easing.cubic),
  reduceMotion: ReduceMotion.System,
};

/** Points to the end of the line while the section is collapsed, and else down. */
export function SectionChevron({ collapsed }: { collapsed: boolean }) {
  const isRtl = deviceLocale.isRightToLeft();
  // ForwardChevron already points left in right-to-left languages, and from there down is a
  // quarter turn the other way: -90 instead of 90.
  const target = collapsed ? 0 : isRtl ? -90 : 90;
  // Starts at its target, so a section doesn't animate when it first appears, only when
  // `collapsed` changes.
  const angle = useSharedValue(target);
  useEffect(() => {
    angle.set(withTiming(target, turn));
  }, [angle, target]);
  const turned = useAnimatedStyle(() => ({ transform: [{ rotate: `${angle.get()}deg` }] }));
  return (
    <Animated.View style={turned}>
      <ForwardChevron />
    </Animated.View>
  );
}

export function ForwardChevron() {
  const { faintForeground } = useMobileTokens();
  const glyph = deviceLocale.isRightToLeft() ? "chevron-back" : "chevron-forward";
  return <NativeSymbol ios="chevron.forward" android={glyph} size={12} color={faintForeground} />;
}

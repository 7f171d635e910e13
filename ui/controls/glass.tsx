import type { ReactNode } from "react";
import { Pressable, type StyleProp, StyleSheet, View, type ViewStyle } from "react-native";
import { pressShape } from "#platform/look/page-look.ts";
import { useMobileTokens } from "../theme/appearance.ts";
import { ariaState } from "./aria-state.ts";
import { androidRipple, withAlpha } from "./press.ts";
import { NativeSymbol, type SymbolProps } from "./symbol.tsx";

export interface GlassSurfaceProps {
  style?: StyleProp<ViewStyle>;
  /** What it looks like without glass, which no platform of this build has. */
  fallbackStyle?: StyleProp<ViewStyle>;
  shape?: "circle" | "roundedRectangle";
  tint?: string;
  children?: ReactNode;
}

export const GlassSurface = ({ style, fallbackStyle, children }: GlassSurfaceProps) => (
  <View style={[style, fallbackStyle]}>{children}</View>
);

export interface GlassIconButtonProps extends Pick<
  SymbolProps,
  "ios" | "android" | "color" | "turn"
> {
  testID?: string;
  accessibilityLabel: string;
  onPress?: () => void;
  size?: number;
  iconSize?: number;
  tint?: string;
  /** Makes the button a toggle. */
  selected?: boolean;
  disabled?: boolean;
  fallbackStyle?: StyleProp<ViewStyle>;
}

export function GlassIconButton(props: GlassIconButtonProps) {
  const { accessibilityLabel, size = 40, iconSize = 17, tint, fallbackStyle } = props;
  const { selected, disabled } = props;
  const tokens = useMobileTokens();
  const color = selected ? tokens.primaryForeground : (props.color ?? tokens.mutedForeground);
  const state = { selected, disabled };
  return (
    <GlassSurface
      shape="circle"
      tint={selected ? tokens.primary : tint}
      style={{ width: size, height: size }}
      fallbackStyle={[
        { borderRadius: size / 2 },
        fallbackStyle,
        selected && { backgroundColor: tokens.primary },
        disabled && styles.disabled,
      ]}
    >
      <Pressable
        testID={props.testID}
        accessibilityRole="button"
        accessibilityLabel={accessibilityLabel}
        accessibilityState={state}
        {...ariaState("button", state)}
        hitSlop={4}
        android_ripple={androidRipple(withAlpha(color, 0.14))}
        disabled={disabled}
        onPress={props.onPress}
        style={[styles.button, { borderRadius: size / 2 }, pressShape]}
      >
        <NativeSymbol
          ios={props.ios}
          android={props.android}
          size={iconSize}
          color={color}
          turn={props.turn}
        />
      </Pressable>
    </GlassSurface>
  );
}

const styles = StyleSheet.create({
  button: { flex: 1, alignItems: "center", justifyContent: "center" },
  disabled: { opacity: 0.45 },
});

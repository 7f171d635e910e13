/*
 * Draws one pressable row with an icon, a label and, when it is the chosen one, a checkmark. A
 * single state object feeds both the accessibility attributes and the real blocking of presses, so
 * the two can't disagree. The colour depends on destructive alone and is shared by icon, label and
 * ripple.
 */
import { Pressable, StyleSheet, Text } from "react-native";
import { pressShape } from "#platform/look/page-look.ts";
import { ariaState } from "#ui/controls/aria-state.ts";
import { androidRipple, withAlpha } from "#ui/controls/press.ts";
import { Checkmark, type GlyphName, NativeSymbol } from "#ui/controls/symbol.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { typeScale } from "#ui/theme/tokens.ts";

/**
 * A minimum, not a fixed height: a label that wraps to two lines can make the row taller.
 */
export const ORGANIZE_ROW_HEIGHT = 46;

/**
 * selected has three cases. When it is undefined the row is a plain action whose label may take
 * two lines, while false and true are options of a choice and stay on one line.
 */
interface OrganizeRowProps {
  label: string;
  icon: GlyphName;
  /** Makes the row one of a choice. The chosen row takes no press. */
  selected?: boolean;
  destructive?: boolean;
  disabled: boolean;
  onPress: () => void;
}

export function OrganizeRow(props: OrganizeRowProps) {
  const { label, icon, selected, destructive, disabled, onPress } = props;
  const tokens = useMobileTokens();
  const color = destructive ? tokens.destructive : tokens.foreground;
  // Being chosen blocks the press but doesn't fade the row, because the waiting style looks at the
  // disabled prop only. With selected true and disabled false, state.disabled is true and the
  // opacity stays full.
  const state = { selected, disabled: disabled || selected === true };
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      accessibilityState={state}
      {...ariaState("button", state)}
      disabled={state.disabled}
      onPress={onPress}
      android_ripple={androidRipple(withAlpha(color, 0.12))}
      style={[styles.row, disabled && styles.waiting, pressShape]}
    >
      <NativeSymbol android={icon} size={20} color={color} />
      <Text numberOfLines={selected === undefined ? 2 : 1} style={[styles.label, { color }]}>
        {label}
      </Text>
      {selected ? <Checkmark /> : null}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: {
    minHeight: ORGANIZE_ROW_HEIGHT,
    flexDirection: "row",
    alignItems: "center",
    gap: 14,
    paddingHorizontal: 12,
    paddingVertical: 4,
    borderRadius: 12,
    outlineOffset: -2,
  },
  waiting: { opacity: 0.5 },
  label: { ...typeScale.body, flex: 1, fontSize: 16 },
});

import { useId } from "react";
import { Pressable, type StyleProp, StyleSheet, Text, View, type ViewStyle } from "react-native";
import { useMobileTokens } from "../theme/appearance.ts";
import { Chevron, NativeSymbol } from "./symbol.tsx";

interface MenuPickerRowProps {
  label: string;
  value: string;
  plain: boolean;
  showLabel: boolean;
  /** Without it the row is the anchor of a menu, which takes the presses. */
  onPress?: () => void;
  style?: StyleProp<ViewStyle>;
}

export function MenuPickerRow(props: MenuPickerRowProps) {
  const { label, value, plain, showLabel, onPress, style } = props;
  const tokens = useMobileTokens();
  const valueId = useId();
  const fontSize = plain ? 14 : 16;
  const content = (
    <>
      {showLabel ? <Text style={{ color: tokens.foreground, fontSize }}>{label}</Text> : null}
      <Text
        id={valueId}
        numberOfLines={1}
        style={[
          showLabel ? styles.valueAtEnd : styles.value,
          { color: plain ? tokens.foreground : tokens.mutedForeground, fontSize },
        ]}
      >
        {value}
      </Text>
      {onPress ? (
        <Chevron />
      ) : (
        <NativeSymbol
          ios="chevron.up.chevron.down"
          android="chevron-expand"
          size={13}
          color={tokens.faintForeground}
        />
      )}
    </>
  );
  const named = {
    accessible: true,
    accessibilityRole: "button",
    accessibilityLabel: label,
    accessibilityValue: { text: value },
    "aria-describedby": valueId, // what a browser reads instead
  } as const;
  const row = [styles.row, plain && styles.plainRow];
  if (!onPress) {
    return (
      <View {...named} tabIndex={0} style={[row, style]}>
        {content}
      </View>
    );
  }
  return (
    <Pressable
      {...named}
      onPress={onPress}
      style={({ pressed }) => [row, style, pressed && { backgroundColor: tokens.accent }]}
    >
      {content}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: {
    minHeight: 52,
    paddingHorizontal: 16,
    flexDirection: "row",
    alignItems: "center",
    gap: 8,
    outlineOffset: -2,
  },
  plainRow: { minHeight: 44, paddingHorizontal: 0 },
  value: { flex: 1 },
  // Not by its text's alignment: "right" is the wrong side in a layout from right to left.
  valueAtEnd: { flexShrink: 1, marginStart: "auto" },
});

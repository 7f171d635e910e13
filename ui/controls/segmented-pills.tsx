import { Pressable, StyleSheet, Text, View } from "react-native";
import { useMobileTokens, useResolvedAppearance } from "../theme/appearance.ts";
import { ariaState } from "./aria-state.ts";

interface SegmentedOption<Value extends string = string> {
  value: Value;
  label: string;
}

export interface SegmentedProps<Value extends string = string> {
  /** Names the whole control. */
  accessibilityLabel: string;
  /** Without one, no segment is selected. */
  value: Value | undefined;
  onChange: (value: Value) => void;
  options: readonly SegmentedOption<Value>[];
  disabled?: boolean;
}

/** Brings a pill to 44 points without reaching into its neighbours. */
const pillSlop = { top: 6, bottom: 6 };

export function SegmentedPills<Value extends string>(props: SegmentedProps<Value>) {
  const { accessibilityLabel, value, onChange, options, disabled = false } = props;
  const tokens = useMobileTokens();
  const appearance = useResolvedAppearance();
  const chosenFill = appearance === "light" ? tokens.popover : tokens.chatUser;
  return (
    <View
      role="group"
      aria-label={accessibilityLabel}
      style={[styles.track, { backgroundColor: tokens.accent }]}
    >
      {options.map((option) => {
        const selected = option.value === value;
        const state = { selected, disabled };
        return (
          <Pressable
            key={option.value}
            accessibilityRole="button"
            accessibilityState={state}
            {...ariaState("button", state)}
            disabled={disabled}
            hitSlop={pillSlop}
            onPress={() => onChange(option.value)}
            style={[
              styles.pill,
              selected && { backgroundColor: chosenFill },
              disabled && styles.disabled,
            ]}
          >
            <Text
              style={[
                styles.label,
                { color: selected ? tokens.foreground : tokens.mutedForeground },
              ]}
            >
              {option.label}
            </Text>
          </Pressable>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  track: { flexDirection: "row", borderRadius: 10, padding: 2 },
  pill: {
    flex: 1,
    alignItems: "center",
    justifyContent: "center",
    borderRadius: 8,
    paddingVertical: 8,
  },
  label: { textAlign: "center" },
  disabled: { opacity: 0.5 },
});

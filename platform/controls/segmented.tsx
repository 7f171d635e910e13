/*
 * Draws a single-choice row of buttons with Compose views and lays a row of invisible React Native
 * pressables over it. `options` is gone through twice in the same order, once for the picture and
 * once for the touches, so that each pressable lies over its own button. The row keeps no choice
 * of its own: a press hands a value to `onChange`, and the picture follows when the caller passes
 * the new `value`. `SegmentedRow` doesn't check that the native views exist;
 * `isSegmentedRowAvailable` tells that beforehand.
 */
import {
  Host,
  SegmentedButton,
  SingleChoiceSegmentedButtonRow,
  Text,
} from "@expo/ui/jetpack-compose";
import { alpha, fillMaxWidth, height, weight } from "@expo/ui/jetpack-compose/modifiers";
import { Pressable, StyleSheet, View } from "react-native";
import { isComposeViewAvailable } from "#platform/controls/compose-views.ts";
import type { ColorScheme } from "../look/overlay-look.ts";

export interface SegmentedRowProps<Value extends string> {
  accessibilityLabel: string;
  /**
   * With undefined, or a value that no option has, no button is drawn as chosen.
   */
  value: Value | undefined;
  /**
   * Also called for the option that is already chosen, since a press isn't compared with `value`.
   */
  onChange: (value: Value) => void;
  /**
   * The values serve as React keys in both rows, so no two options may share one.
   */
  options: readonly { value: Value; label: string }[];
  disabled?: boolean;
  colorScheme: ColorScheme;
  colors: { chosen: string; label: string; otherLabel: string; border: string };
}

const views = ["HostView", "SingleChoiceSegmentedButtonRowView", "SegmentedButtonView"].concat(
  "SlotView",
  "TextView",
);

/**
 * The row is built of all of these views, so a single missing one makes the answer false.
 */
export const isSegmentedRowAvailable = (): boolean => views.every(isComposeViewAvailable);

/** Brings the row's 40 points to 44. */
const touchSlop = { top: 2, bottom: 2 };

/** The Compose views only draw. Over them lie those that take the touches and speak. */
export function SegmentedRow<Value extends string>(props: SegmentedRowProps<Value>) {
  const { accessibilityLabel, value, onChange, options, disabled = false, colors } = props;
  // The disabled colours repeat the enabled ones, so that the row's alpha of 0.38 is all that dims
  // it.
  const buttonColors = {
    activeContainerColor: colors.chosen,
    disabledActiveContainerColor: colors.chosen,
    inactiveContainerColor: "transparent",
    disabledInactiveContainerColor: "transparent",
    activeContentColor: colors.label,
    disabledActiveContentColor: colors.label,
    inactiveContentColor: colors.otherLabel,
    disabledInactiveContentColor: colors.otherLabel,
    activeBorderColor: colors.border,
    disabledActiveBorderColor: colors.border,
    inactiveBorderColor: colors.border,
    disabledInactiveBorderColor: colors.border,
  };
  return (
    <View style={styles.control}>
      <View aria-hidden importantForAccessibility="no-hide-descendants" pointerEvents="none">
        <Host colorScheme={props.colorScheme} seedColor={colors.label} style={styles.row}>
          <SingleChoiceSegmentedButtonRow
            modifiers={[fillMaxWidth(), height(40), alpha(disabled ? 0.38 : 1)]}
          >
            {options.map((option) => (
              <SegmentedButton
                key={option.value}
                selected={option.value === value}
                enabled={!disabled}
                colors={buttonColors}
                modifiers={[weight(1)]}
              >
                <SegmentedButton.Label>
                  <Text maxLines={1} softWrap={false} overflow="clip" style={{ fontSize: 14 }}>
                    {option.label}
                  </Text>
                </SegmentedButton.Label>
              </SegmentedButton>
            ))}
          </SingleChoiceSegmentedButtonRow>
        </Host>
      </View>
      <View style={styles.touches}>
        {options.map((option) => {
          const chosen = option.value === value;
          return (
            <Pressable
              key={option.value}
              accessible
              accessibilityRole="radio"
              accessibilityLabel={`${accessibilityLabel}, ${option.label}`}
              accessibilityState={{ checked: chosen, selected: chosen, disabled }}
              disabled={disabled}
              hitSlop={touchSlop}
              onPress={() => onChange(option.value)}
              style={styles.touch}
            />
          );
        })}
      </View>
    </View>
  );
}

/**
 * `flex: 1` has to go with the `weight(1)` of the drawn buttons: both split the width evenly, so
 * three options in a row 300 wide get about 100 each.
 */
const styles = StyleSheet.create({
  control: { alignSelf: "stretch", height: 40 },
  row: { height: 40 },
  touches: { ...StyleSheet.absoluteFill, flexDirection: "row" },
  touch: { flex: 1 },
});

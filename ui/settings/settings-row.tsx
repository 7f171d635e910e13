/*
 * Draws one settings row: title and detail, a value, and optional parts at either end. The content
 * is built once and then wrapped in a pressable if there is an `onPress`, or else in a plain view.
 * With large text the value and `trailing` move under the title instead of standing beside it.
 * Props that the row doesn't use itself go on to the pressable, while the plain view receives a
 * fixed selection.
 */
import { type ReactNode, useId } from "react";
import {
  Pressable,
  type PressableProps,
  type StyleProp,
  Text,
  View,
  type ViewStyle,
} from "react-native";
import { GuardedPressable } from "#platform/input/press-guard.tsx";
import { ariaState } from "../controls/aria-state.ts";
import { androidRipple, withAlpha } from "../controls/press.ts";
import { Chevron } from "../controls/symbol.tsx";
import { useStackedSettings } from "../controls/text-scale.tsx";
import { useMobileTokens, useThemedStyles } from "../theme/appearance.ts";
import { createSettingsStyles } from "./settings-styles.ts";

export interface SettingsRowProps extends Omit<PressableProps, "children" | "style"> {
  title: string;
  detail?: string | null;
  /** Cuts off a text from outside, which may have any length, after so many lines. */
  titleLines?: number;
  detailLines?: number;
  value?: string | null;
  /** Points on, or down when what the row opens is open. */
  chevron?: "right" | "down" | boolean | null;
  prominent?: boolean;
  destructive?: boolean;
  /** Only looks disabled. */
  dimmed?: boolean;
  /** Takes only a press that was meant for it, as `GuardedPressable` does. */
  isGuarded?: boolean;
  leading?: ReactNode;
  trailing?: ReactNode;
  /** Stands where the chevron would, also when large text moves `trailing` under the title. */
  endSymbol?: ReactNode;
  style?: StyleProp<ViewStyle>;
}

export function SettingsRow({
  title,
  detail,
  titleLines,
  detailLines,
  value,
  chevron,
  prominent,
  destructive,
  dimmed,
  isGuarded = false,
  leading,
  trailing,
  endSymbol,
  style: ownStyle,
  ...press
}: SettingsRowProps) {
  const styles = useThemedStyles(createSettingsStyles);
  const stacked = useStackedSettings();
  const { foreground } = useMobileTokens();

  // A label hides the row's texts from a browser's screen reader, which knows no `accessibilityValue`.
  const id = useId();
  // Lists the ids of the visible texts that the label leaves out. For a label "Theme" over a title
  // "Dark", the title is listed; for a label "Theme" over the title "Theme" with the value "Dark",
  // only the value is.
  const unspoken = [
    press.accessibilityLabel?.includes(title) === false && `${id}title`,
    value && `${id}value`,
    detail && `${id}detail`,
  ];
  // Without a label the texts are read anyway, so nothing is described. An empty list becomes
  // undefined, which leaves the attribute out.
  const described: object = {
    "aria-describedby":
      (press.accessibilityLabel && unspoken.filter(Boolean).join(" ")) || undefined,
  };
  // `true` and "right" both point on, and only "down" is drawn expanded. A real boolean is needed
  // because it guards an element below.
  const points = chevron != null && chevron !== false;

  // An empty string counts as no value. It may take several lines when stacked, but is cut to one
  // beside the title.
  const valueText = value ? (
    <Text
      id={`${id}value`}
      numberOfLines={stacked ? undefined : 1}
      style={[styles.value, stacked && styles.atStart]}
    >
      {value}
    </Text>
  ) : null;
  const content = (
    <>
      {leading}
      <View style={styles.texts}>
        <View style={[styles.titleColumn, !detail && styles.wholeTitle]}>
          <Text
            id={`${id}title`}
            numberOfLines={titleLines}
            style={[
              styles.title,
              styles.atStart,
              prominent && styles.prominent,
              destructive && styles.destructive,
            ]}
          >
            {title}
          </Text>
          {detail ? (
            <Text
              id={`${id}detail`}
              numberOfLines={detailLines}
              style={[styles.detail, styles.atStart]}
            >
              {detail}
            </Text>
          ) : null}
          {stacked ? valueText : null}
          {stacked ? trailing : null}
        </View>
        {stacked ? null : valueText}
      </View>
      {stacked ? null : trailing}
      {endSymbol}
      {points && <Chevron expanded={chevron === "down"} />}
    </>
  );
  // The caller's style comes last and wins, which lets a row with a switch over its end reserve
  // the space for it.
  const style = [styles.row, stacked && styles.compactRow, dimmed && styles.dimmed, ownStyle];

  // `onPress` alone decides. A menu's anchor has none and becomes a plain view that still
  // announces itself as a button.
  if (!press.onPress) {
    return (
      <View {...accessibilityOf(press)} {...described} style={style}>
        {content}
      </View>
    );
  }
  // Needed only to choose the ARIA states. The caller's `role` goes before its
  // `accessibilityRole`, and a row with neither counts as a button.
  const role = press.role ?? press.accessibilityRole ?? "button";
  const Press = isGuarded ? GuardedPressable : Pressable;
  // The order of the props matters: a caller may replace the button role, but the description,
  // ARIA states, ripple and style set after `press` win over its own.
  return (
    <Press
      accessibilityRole="button"
      {...press}
      {...described}
      {...ariaState(role, press.accessibilityState ?? undefined)}
      android_ripple={androidRipple(withAlpha(foreground, 0.12))}
      style={style}
    >
      {content}
    </Press>
  );
}

/** What remains of a row that can't be pressed. */
function accessibilityOf(props: PressableProps) {
  // Picked by name, so press handlers and other props of a pressable don't reach the plain view. A
  // prop missing from this list, such as `testID`, has no effect on a row without `onPress`.
  return {
    accessible: props.accessible,
    accessibilityActions: props.accessibilityActions,
    accessibilityHint: props.accessibilityHint,
    accessibilityLabel: props.accessibilityLabel,
    accessibilityRole: props.accessibilityRole,
    accessibilityState: props.accessibilityState,
    accessibilityValue: props.accessibilityValue,
    onAccessibilityAction: props.onAccessibilityAction,
    tabIndex: props.tabIndex,
    "aria-disabled": props.accessibilityState?.disabled,
  };
}

import type { ReactNode } from "react";
import { Pressable, type PressableProps, Text, View } from "react-native";
import { useMobileTokens, useThemedStyles } from "../theme/appearance.ts";
import { ariaState } from "../controls/aria-state.ts";
import { androidRipple, withAlpha } from "../controls/press.ts";
import { createSettingsStyles } from "./settings-styles.ts";
import { Chevron } from "../controls/symbol.tsx";
import { useStackedSettings } from "../controls/text-scale.tsx";

export interface SettingsRowProps extends Omit<PressableProps, "children" | "style"> {
  title: string;
  detail?: string | null;
  value?: string | null;
  /** Points on, or down when what the row opens is open. */
  chevron?: "right" | "down" | boolean | null;
  prominent?: boolean;
  destructive?: boolean;
  /** Only looks disabled. */
  dimmed?: boolean;
  leading?: ReactNode;
  trailing?: ReactNode;
}

export function SettingsRow({
  title,
  detail,
  value,
  chevron,
  prominent,
  destructive,
  dimmed,
  leading,
  trailing,
  ...press
}: SettingsRowProps) {
  const styles = useThemedStyles(createSettingsStyles);
  const stacked = useStackedSettings();
  const { foreground } = useMobileTokens();

  const points = chevron != null && chevron !== false;

  const end = (
    <>
      {value ? (
        <Text
          numberOfLines={stacked ? undefined : 1}
          style={[styles.value, !stacked && styles.inlineValue]}
        >
          {value}
        </Text>
      ) : null}
      {trailing}
    </>
  );
  const content = (
    <>
      {leading}
      <View style={styles.titleColumn}>
        <Text
          style={[styles.title, prominent && styles.prominent, destructive && styles.destructive]}
        >
          {title}
        </Text>
        {detail ? <Text style={styles.detail}>{detail}</Text> : null}
        {stacked ? end : null}
      </View>
      {stacked ? null : end}
      {points && <Chevron expanded={chevron === "down"} />}
    </>
  );
  const style = [styles.row, stacked && styles.compactRow, dimmed && styles.dimmed];

  if (!press.onPress) {
    return (
      <View {...accessibilityOf(press)} style={style}>
        {content}
      </View>
    );
  }
  const role = press.role ?? press.accessibilityRole ?? "button";
  return (
    <Pressable
      accessibilityRole="button"
      {...press}
      {...ariaState(role, press.accessibilityState ?? undefined)}
      android_ripple={androidRipple(withAlpha(foreground, 0.12))}
      style={style}
    >
      {content}
    </Pressable>
  );
}

/** What remains of a row that can't be pressed. */
function accessibilityOf(props: PressableProps) {
  return {
    accessible: props.accessible,
    accessibilityActions: props.accessibilityActions,
    accessibilityHint: props.accessibilityHint,
    accessibilityLabel: props.accessibilityLabel,
    accessibilityRole: props.accessibilityRole,
    accessibilityState: props.accessibilityState,
    accessibilityValue: props.accessibilityValue,
    onAccessibilityAction: props.onAccessibilityAction,
  };
}

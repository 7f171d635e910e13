/*
 * Draws one settings row: a title, an optional detail under it and a switch. The row keeps no
 * state of its own: a touch reports the wanted value through `onChange`, and the switch goes on
 * showing `value` until the caller passes another.
 */
import { Text, View } from "react-native";
import { NativeSwitch } from "../controls/switch.tsx";
import { useStackedSettings } from "../controls/text-scale.tsx";
import { useThemedStyles } from "../theme/appearance.ts";
import { createSettingsStyles } from "./settings-styles.ts";

export interface SettingsSwitchProps {
  label: string;
  /**
   * Takes the place of `label` for screen readers, while the visible title stays `label`.
   */
  accessibilityLabel?: string;
  detail?: string;
  value: boolean;
  disabled?: boolean;
  onChange: (value: boolean) => void;
}

/** Only the switch itself reacts to touches, not the row. */
export function SettingsSwitch(props: SettingsSwitchProps) {
  const { label, accessibilityLabel, detail, value, disabled, onChange } = props;
  const styles = useThemedStyles(createSettingsStyles);
  const stacked = useStackedSettings();
  // One element for two places: below the texts when `stacked`, otherwise at the end of the row.
  const control = (
    <NativeSwitch
      accessibilityLabel={accessibilityLabel ?? label}
      accessibilityHint={detail}
      value={value}
      disabled={disabled}
      onValueChange={onChange}
    />
  );
  return (
    <View style={[styles.row, stacked && styles.compactRow]}>
      <View style={styles.titleColumn}>
        <Text style={styles.title}>{label}</Text>
        {detail ? <Text style={styles.detail}>{detail}</Text> : null}
        {stacked ? <View style={styles.stackedSwitch}>{control}</View> : null}
      </View>
      {stacked ? null : control}
    </View>
  );
}

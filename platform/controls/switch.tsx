/*
 * Shows an on/off switch, drawn by Compose where its native views exist and by React Native's own
 * switch elsewhere. Both are controlled: a press reports the wanted value through `onValueChange`,
 * and the caller has to pass it back as `value`. In the Compose case a pressable around the
 * drawing handles the press and carries the accessibility state, while the drawing is hidden from
 * both.
 */
import { Host, Switch as SwitchView } from "@expo/ui/jetpack-compose";
import { alpha } from "@expo/ui/jetpack-compose/modifiers";
import { Pressable, Switch as PlainSwitch, View } from "react-native";
import { isComposeViewAvailable } from "#platform/controls/compose-views.ts";
import type { ColorScheme } from "../look/overlay-look.ts";

export interface SwitchProps {
  value: boolean;
  /**
   * Without it a press on the Compose switch does nothing.
   */
  onValueChange?: (value: boolean) => void;
  disabled?: boolean;
  accessibilityLabel?: string;
  accessibilityHint?: string;
  colorScheme: ColorScheme;
  /** For the plain switch: what is left out is the platform's own. */
  thumbColor?: string;
  trackColor: { true: string; false?: string };
  /**
   * The Compose switch takes its colours from here, the plain one from `thumbColor` and
   * `trackColor`.
   */
  colors: {
    trackOn: string;
    trackOff: string;
    thumbOn: string;
    thumbOff: string;
    borderOff: string;
  };
}

export function Switch(props: SwitchProps) {
  // Both are needed, as the switch view is drawn inside the host view.
  if (isComposeViewAvailable("HostView") && isComposeViewAvailable("SwitchView")) {
    return <ComposeSwitch {...props} />;
  }
  const { value, onValueChange, disabled, thumbColor, trackColor } = props;
  return (
    <PlainSwitch
      value={value}
      onValueChange={onValueChange}
      disabled={disabled}
      accessibilityLabel={props.accessibilityLabel}
      accessibilityHint={props.accessibilityHint}
      thumbColor={thumbColor}
      trackColor={trackColor}
    />
  );
}

/** Brings the view's 32 points to 44. */
const touchSlop = { top: 6, bottom: 6 };

/** The Compose view only draws. What lies around it takes the touches and speaks. */
function ComposeSwitch({ value, onValueChange, disabled, colorScheme, ...props }: SwitchProps) {
  // There is no border colour for the on state, whose border is transparent. The disabled colours
  // below equal the enabled ones, because the alpha of 0.38 already dims the whole drawing.
  const { trackOn, trackOff, thumbOn, thumbOff, borderOff } = props.colors;
  // The new value is worked out from the `value` of this render: with true, a press reports false.
  // `SwitchView` gets no change handler, so this is the only way out for a change.
  return (
    <Pressable
      accessible
      accessibilityRole="switch"
      accessibilityLabel={props.accessibilityLabel}
      accessibilityHint={props.accessibilityHint}
      accessibilityState={{ checked: value, disabled: disabled ?? false }}
      disabled={disabled}
      hitSlop={touchSlop}
      onPress={() => onValueChange?.(!value)}
      style={{ flexShrink: 0 }}
    >
      <View aria-hidden importantForAccessibility="no-hide-descendants" pointerEvents="none">
        <Host colorScheme={colorScheme} style={{ width: 56, height: 32 }}>
          <SwitchView
            value={value}
            enabled={!disabled}
            modifiers={[alpha(disabled ? 0.38 : 1)]}
            colors={{
              checkedTrackColor: trackOn,
              checkedThumbColor: thumbOn,
              checkedBorderColor: "transparent",
              uncheckedTrackColor: trackOff,
              uncheckedThumbColor: thumbOff,
              uncheckedBorderColor: borderOff,
              disabledCheckedTrackColor: trackOn,
              disabledCheckedThumbColor: thumbOn,
              disabledCheckedBorderColor: "transparent",
              disabledUncheckedTrackColor: trackOff,
              disabledUncheckedThumbColor: thumbOff,
              disabledUncheckedBorderColor: borderOff,
            }}
          />
        </Host>
      </View>
    </Pressable>
  );
}

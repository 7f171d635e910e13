import { Switch } from "#platform/controls/switch.tsx";
import { useMobileTokens, useResolvedAppearance } from "../theme/appearance.ts";
import { systemGreen } from "../theme/colors.ts";

export interface NativeSwitchProps {
  value: boolean;
  onValueChange?: (value: boolean) => void;
  disabled?: boolean;
  accessibilityLabel?: string;
  accessibilityHint?: string;
  trackColor?: { true?: string; false?: string };
  thumbColor?: string;
  /** The track's colour while on. */
  tintColor?: string;
}

/** Shows the value it is given, and changes only when that does. */
export function NativeSwitch({ trackColor, thumbColor, tintColor, ...props }: NativeSwitchProps) {
  const appearance = useResolvedAppearance();
  const tokens = useMobileTokens();
  const trackOn = trackColor?.true ?? tintColor ?? systemGreen(appearance);
  const dark = appearance === "dark";
  return (
    <Switch
      {...props}
      colorScheme={appearance}
      thumbColor={thumbColor}
      trackColor={{ true: trackOn, false: trackColor?.false }}
      colors={{
        trackOn,
        trackOff: trackColor?.false ?? tokens.secondary,
        thumbOn: thumbColor ?? tokens.faviconPlate,
        thumbOff: thumbColor ?? (dark ? tokens.mutedForeground : tokens.muted),
        borderOff: dark ? "transparent" : tokens.ring,
      }}
    />
  );
}

import { View } from "react-native";
import { deviceLocale } from "#platform/device/locale.ts";
import { type GlyphName, Icon } from "#platform/media/icon.tsx";
import { useMobileTokens } from "../theme/appearance.ts";

export type { GlyphName } from "#platform/media/icon.tsx";

export interface SymbolProps {
  /** The glyph of the app's icon font. */
  android: GlyphName;
  /** The name where the system has symbols of its own, which no platform of this build has. */
  ios?: string;
  size?: number;
  color?: string;
  weight?: string;
  /** For a glyph that the icon font has only in another position. */
  turn?: `${number}deg` | undefined;
}

export function NativeSymbol({ android, size = 18, color, turn }: SymbolProps) {
  const { foreground } = useMobileTokens();
  const icon = <Icon name={android} size={size} color={color ?? foreground} />;
  return turn ? <View style={{ transform: [{ rotate: turn }] }}>{icon}</View> : icon;
}

/** Points on in reading direction, or down to what is open. */
export function Chevron({ expanded }: { expanded?: boolean }) {
  const { faintForeground } = useMobileTokens();
  const onward = deviceLocale.isRightToLeft() ? "chevron-back" : "chevron-forward";
  return (
    <NativeSymbol
      ios={expanded ? "chevron.down" : "chevron.right"}
      android={expanded ? "chevron-down" : onward}
      size={14}
      color={faintForeground}
    />
  );
}

/** Stands on the chosen row of a list. */
export function Checkmark() {
  return <NativeSymbol ios="checkmark" android="checkmark" size={16} />;
}

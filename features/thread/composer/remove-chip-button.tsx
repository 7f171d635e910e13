import { Pressable } from "react-native";
import { textField } from "#platform/input/text-field.ts";
import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";

/** Takes away what would go with the message. The cursor stays in the text. */
export function RemoveChipButton({ label, onPress }: { label: string; onPress: () => void }) {
  const { mutedForeground } = useMobileTokens();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      hitSlop={8}
      onPress={onPress}
      {...textField.keepsFocus}
    >
      <NativeSymbol ios="xmark" android="close" size={14} color={mutedForeground} />
    </Pressable>
  );
}

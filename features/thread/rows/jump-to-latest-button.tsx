import { Pressable, type PressableProps, StyleSheet, View } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { textField } from "#platform/input/text-field.ts";
import { withAlpha } from "#ui/controls/press.ts";
import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { useGoneWithFocus } from "../composer/use-gone-with-focus.ts";

export interface JumpToLatestButtonProps {
  /** Messages have come in meanwhile. */
  unread: boolean;
  onPress: () => void;
  /** With the live end in sight the button goes. */
  onGoneWithFocus?: () => void;
}

/** Floats over the list while its newest end is out of sight. */
export function JumpToLatestButton({ unread, onPress, onGoneWithFocus }: JumpToLatestButtonProps) {
  const { primary } = useMobileTokens();
  const { t } = useI18n();
  const focus = useGoneWithFocus(onGoneWithFocus);
  const label = unread ? t("Jump to latest, new messages") : t("Jump to latest");
  return (
    <View style={styles.place}>
      <ScrollToBottomButton accessibilityLabel={label} onPress={onPress} {...focus} />
      {unread ? <View style={[styles.dot, { borderColor: primary }]} /> : null}
    </View>
  );
}

type ScrollToBottomButtonProps = Pick<
  PressableProps,
  "accessibilityLabel" | "onPress" | "onFocus" | "onBlur"
>;

export function ScrollToBottomButton(press: ScrollToBottomButtonProps) {
  const { glassFill, glassStroke, foreground } = useMobileTokens();
  return (
    <Pressable
      accessibilityRole="button"
      android_ripple={{ color: withAlpha(foreground, 0.12), borderless: true, radius: 22 }}
      {...press}
      {...textField.keepsFocus}
      style={({ pressed }) => [
        styles.button,
        { backgroundColor: glassFill, borderColor: glassStroke },
        pressed && { opacity: 0.6 },
      ]}
    >
      <NativeSymbol android="chevron-down" size={20} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  place: { position: "absolute", end: 20, bottom: 12 },
  button: {
    width: 44,
    height: 44,
    alignItems: "center",
    justifyContent: "center",
    borderRadius: 22,
    borderWidth: StyleSheet.hairlineWidth,
    boxShadow: "0 2px 8px rgba(0, 0, 0, 0.16)",
  },
  dot: {
    position: "absolute",
    top: 3,
    end: 3,
    width: 8,
    height: 8,
    borderRadius: 4,
    borderWidth: 4, // forced colours would take a background away
    pointerEvents: "none",
  },
});

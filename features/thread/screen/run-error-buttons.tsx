/*
 * Draws the buttons that a failed run offers: an action button, a text link and a round close
 * button. They hold no state of their own, and what a press does comes from the caller. The first
 * two share RecoveryAction, so one action can be drawn in either look.
 */
import { Pressable, StyleSheet, Text, useWindowDimensions } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { pressShape, textPressLook } from "#platform/page-look.ts";
import { ariaState } from "#ui/controls/aria-state.ts";
import { NativeActionButton } from "#ui/controls/button.tsx";
import { Chevron, NativeSymbol } from "#ui/controls/symbol.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { fontWeight } from "#ui/theme/tokens.ts";

/** The way out of a failed run. */
export interface RecoveryAction {
  label: string;
  onPress: () => void;
}

export function RunErrorAction({ label, onPress }: RecoveryAction) {
  // Fill is set above 1.3 times the normal text size, not at 1.3 itself. The hook redraws the
  // button when the size changes.
  const isLarge = useWindowDimensions().fontScale > 1.3;
  return (
    <NativeActionButton variant="rectangular" label={label} fill={isLarge} onPress={onPress} />
  );
}

interface RunErrorTextActionProps extends RecoveryAction {
  /** Whether what the button opens and closes is open. */
  expanded?: boolean;
}

/**
 * Leaving out expanded differs from passing false: without it there is no chevron, while false
 * still draws one.
 */
export function RunErrorTextAction({ label, onPress, expanded }: RunErrorTextActionProps) {
  const { link } = useMobileTokens();
  return (
    <Pressable
      role="button"
      aria-label={label}
      {...ariaState("button", { expanded })}
      {...textPressLook}
      hitSlop={8}
      onPress={onPress}
      style={styles.text}
    >
      <Text style={[styles.label, { color: link }]}>{label}</Text>
      {expanded === undefined ? null : <Chevron expanded={expanded} />}
    </Pressable>
  );
}

/**
 * The circle is 30 wide and hitSlop adds 7 on either side, so a finger has 30 + 7 + 7 = 44 to hit.
 * The icon has no text, so aria-label names the button.
 */
export function SheetCloseButton({ onPress }: Pick<RecoveryAction, "onPress">) {
  const { t } = useI18n();
  const { accent, mutedForeground } = useMobileTokens();
  return (
    <Pressable
      role="button"
      aria-label={t("Close")}
      hitSlop={7}
      onPress={onPress}
      style={[styles.close, { backgroundColor: accent }, pressShape]}
    >
      <NativeSymbol ios="xmark" android="close" size={13} color={mutedForeground} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  text: {
    flexDirection: "row",
    alignItems: "center",
    alignSelf: "flex-start",
    gap: 6,
    paddingVertical: 8,
  },
  label: { fontSize: 16, fontWeight: fontWeight.medium },
  close: {
    width: 30,
    height: 30,
    alignItems: "center",
    justifyContent: "center",
    borderRadius: 15,
  },
});

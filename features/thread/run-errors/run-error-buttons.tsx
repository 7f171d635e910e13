/*
 * Offers the two buttons used around run errors: a solid one for the way out and a text link for
 * lesser actions. Both take a RecoveryAction, so callers can spread one straight into them.
 */
import { Pressable, StyleSheet, Text, useWindowDimensions } from "react-native";
import { textPressLook } from "#platform/look/page-look.ts";
import { ariaState } from "#ui/controls/aria-state.ts";
import { NativeActionButton } from "#ui/controls/button.tsx";
import { Chevron } from "#ui/controls/symbol.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { fontWeight } from "#ui/theme/tokens.ts";

/** The way out of a failed run. */
export interface RecoveryAction {
  label: string;
  onPress: () => void;
}

export function RunErrorAction({ label, onPress }: RecoveryAction) {
  // Above 1.3 times the normal font size the button asks to fill the width, which gives a long
  // label more room.
  const isLarge = useWindowDimensions().fontScale > 1.3;
  return (
    <NativeActionButton variant="rectangular" label={label} fill={isLarge} onPress={onPress} />
  );
}

interface RunErrorTextActionProps extends RecoveryAction {
  /** Whether what the button opens and closes is open. */
  expanded?: boolean;
}

export function RunErrorTextAction({ label, onPress, expanded }: RunErrorTextActionProps) {
  const { link } = useMobileTokens();
  // Serves two uses. With expanded set, it shows a chevron and reports whether its section is
  // open; with undefined, as for "Copy", it is a plain action without a chevron.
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

const styles = StyleSheet.create({
  text: {
    flexDirection: "row",
    alignItems: "center",
    alignSelf: "flex-start",
    gap: 6,
    paddingVertical: 8,
  },
  label: { fontSize: 16, fontWeight: fontWeight.medium },
});

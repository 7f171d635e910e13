/*
 * Fills the desktop's place with a centred message, below a spinner while busy or a desktop symbol
 * otherwise. The text is a polite live region, so screen readers can speak a changed message
 * without interrupting.
 */
import type { ReactNode } from "react";
import { ActivityIndicator, StyleSheet, Text, View } from "react-native";
import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { typeScale } from "#ui/theme/tokens.ts";

interface ScreenPlaceholderProps {
  text: string;
  isBusy?: boolean;
  /**
   * Placed below the text, for instance for a button.
   */
  children?: ReactNode;
}

/** Says why there is no desktop to be seen. */
export function ScreenPlaceholder({ text, isBusy, children }: ScreenPlaceholderProps) {
  const { mutedForeground, faintForeground } = useMobileTokens();
  return (
    <View style={styles.middle}>
      {isBusy ? (
        <ActivityIndicator aria-hidden color={mutedForeground} style={styles.mark} />
      ) : (
        <NativeSymbol android="desktop-outline" size={36} color={faintForeground} />
      )}
      <Text
        role="status"
        accessibilityLiveRegion="polite"
        style={[styles.text, { color: mutedForeground }]}
      >
        {text}
      </Text>
      {children}
    </View>
  );
}

/**
 * `mark` gives the spinner the height of the 36-point symbol, so the text doesn't jump when
 * `isBusy` changes.
 */
const styles = StyleSheet.create({
  middle: { flex: 1, alignItems: "center", justifyContent: "center", gap: 12, padding: 24 },
  mark: { height: 36 },
  text: { ...typeScale.secondary, maxWidth: 360, textAlign: "center" },
});

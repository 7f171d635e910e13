/*
 * Draws a page-like modal with a bar of buttons above a scrolling body, both held to the same
 * readable column. The caller supplies the buttons and the content.
 */
import type { ReactNode } from "react";
import { Modal, ScrollView, StyleSheet, View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { useFocusReturn } from "#platform/input/use-focus-return.ts";
import { READABLE_COLUMN_WIDTH } from "#ui/frame/side-insets.ts";
import { useCloseOnLeave } from "#ui/overlays/leaving.ts";
import { useMobileTokens } from "#ui/theme/appearance.ts";

interface TextSheetProps {
  label: string;
  /**
   * The bar keeps an empty view in its place when it is left out, so that the trailing buttons
   * stay at the right and don't move to the start.
   */
  leading?: ReactNode;
  trailing: ReactNode;
  /**
   * Goes to the modal's own close request, such as Android's back button, and to useCloseOnLeave.
   * The modal shows for as long as it is rendered, so the caller has to take it away.
   */
  onClose: () => void;
  children: ReactNode;
}

/** A page over the thread on which a message's text scrolls below a row of buttons. */
export function TextSheet({ label, leading, trailing, onClose, children }: TextSheetProps) {
  const { background } = useMobileTokens();
  const { top, bottom, left, right } = useSafeAreaInsets();
  useFocusReturn();
  useCloseOnLeave(onClose);
  return (
    <Modal
      animationType="slide"
      presentationStyle="pageSheet"
      aria-label={label}
      onRequestClose={onClose}
    >
      <View
        accessibilityViewIsModal
        style={{
          flex: 1,
          backgroundColor: background,
          paddingTop: top + 12,
          paddingBottom: bottom,
          paddingLeft: left,
          paddingRight: right,
        }}
      >
        <View style={[styles.column, styles.bar]}>
          <View>{leading}</View>
          {trailing}
        </View>
        <ScrollView
          keyboardShouldPersistTaps="handled"
          contentContainerStyle={[styles.column, styles.text]}
        >
          {children}
        </ScrollView>
      </View>
    </Modal>
  );
}

/**
 * The bar and the text share the column style, which keeps their edges in line on a wide screen.
 */
const styles = StyleSheet.create({
  column: {
    width: "100%",
    maxWidth: READABLE_COLUMN_WIDTH,
    alignSelf: "center",
    paddingHorizontal: 20,
  },
  bar: {
    minHeight: 48,
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "space-between",
  },
  text: { gap: 12, paddingVertical: 20 },
});

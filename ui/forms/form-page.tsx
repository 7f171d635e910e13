import type { ReactNode } from "react";
import { KeyboardAvoidingView, ScrollView, View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { keyboardDismissMode } from "#platform/input/keyboard.tsx";
import { useLowWindow } from "#platform/look/use-low-window.ts";
import { useSideInsets } from "../frame/side-insets.ts";
import { useThemedStyles } from "../theme/appearance.ts";
import { createFormStyles } from "./form-styles.ts";

interface FormPageProps {
  /** Of the header above the page. Without one, what is short stands in the middle. */
  headerHeight?: number;
  /** Stays at the bottom, unless the window is too low for it. */
  footer?: ReactNode;
  children: ReactNode;
}

/** A column that scrolls above the keyboard, which a press beside the fields puts away. */
export function FormPage({ headerHeight, footer, children }: FormPageProps) {
  const styles = useThemedStyles(createFormStyles);
  const { top, bottom } = useSafeAreaInsets();
  const sides = useSideInsets();
  const hasHeader = headerHeight !== undefined;
  const isLow = useLowWindow();
  return (
    // The insets are not for the view inside, which sets its own padding for the keyboard.
    <View style={[styles.page, { paddingTop: hasHeader ? 0 : top, paddingBottom: bottom }]}>
      <KeyboardAvoidingView
        behavior="padding"
        keyboardVerticalOffset={headerHeight}
        style={styles.fill}
      >
        <ScrollView
          keyboardShouldPersistTaps="handled"
          keyboardDismissMode={keyboardDismissMode}
          contentContainerStyle={[styles.scroll, sides, !hasHeader && styles.middle]}
        >
          <View style={[styles.column, hasHeader && styles.columnBelowHeader]}>{children}</View>
          {isLow ? footer : null}
        </ScrollView>
        {isLow ? null : footer}
      </KeyboardAvoidingView>
    </View>
  );
}

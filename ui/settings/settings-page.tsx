import type { ReactNode, Ref } from "react";
import {
  KeyboardAvoidingView,
  ScrollView,
  type ScrollViewInstance,
  type ScrollViewProps,
  StyleSheet,
  View,
} from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { useStackedSettings } from "../controls/text-scale.tsx";
import { useHeaderHeightIfAny } from "../controls/use-header-inset.ts";
import { READABLE_COLUMN_WIDTH, useSideInsets } from "../frame/side-insets.ts";

interface SettingsPageProps extends Pick<
  ScrollViewProps,
  "keyboardDismissMode" | "onScroll" | "refreshControl"
> {
  ref?: Ref<ScrollViewInstance>;
  children?: ReactNode;
}

/** The frame of a settings screen: a readable column of groups that scrolls above the keyboard. */
export function SettingsPage({ children, ...scroll }: SettingsPageProps) {
  const { bottom } = useSafeAreaInsets();
  const sides = useSideInsets();
  const stacked = useStackedSettings();
  return (
    <KeyboardAvoidingView
      behavior="padding"
      keyboardVerticalOffset={useHeaderHeightIfAny()}
      style={styles.fill}
    >
      <ScrollView
        {...scroll}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={[styles.content, sides, { paddingBottom: bottom }]}
      >
        <View style={[styles.column, stacked && styles.compactColumn]}>{children}</View>
      </ScrollView>
    </KeyboardAvoidingView>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  content: { flexGrow: 1, alignItems: "center" },
  column: {
    flexGrow: 1,
    width: "100%",
    maxWidth: READABLE_COLUMN_WIDTH,
    paddingHorizontal: 16,
    paddingTop: 12,
    paddingBottom: 32,
    gap: 24,
  },
  compactColumn: { paddingHorizontal: 8 },
});

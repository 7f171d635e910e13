/*
 * Lays out a settings screen as a scrolling column with an optional bar fixed below it. Both sit
 * in one view that makes room for the keyboard, so the bar moves up with it. Column and bar share
 * the same side insets and maximum width, which keeps their edges in line on wide windows.
 */
import type { ReactElement, ReactNode, Ref } from "react";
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
import { useMobileTokens } from "../theme/appearance.ts";

interface SettingsPageProps extends Pick<
  ScrollViewProps,
  "keyboardDismissMode" | "onScroll" | "refreshControl"
> {
  /**
   * Reaches the `ScrollView` with the rest of `scroll`, so a caller can scroll the page itself.
   */
  ref?: Ref<ScrollViewInstance>;
  children?: ReactNode;
  /** Stays in sight below the scrolling groups, such as the "Save" of a long form. */
  bar?: ReactElement | null;
}

/** The frame of a settings screen: a readable column of groups that scrolls above the keyboard. */
export function SettingsPage({ children, bar, ...scroll }: SettingsPageProps) {
  // Spent once, by whatever is lowest. With an inset of 34 and no bar, the content ends 32 + 34 =
  // 66 above the edge. With a bar, the content keeps its 32 and the bar pads 12 + 34 = 46.
  const { bottom } = useSafeAreaInsets();
  const sides = useSideInsets();
  const { border } = useMobileTokens();
  const stacked = useStackedSettings();
  // The keyboard offset is the header's height, because the avoiding view measures its place below
  // the header and would otherwise move up too little.
  return (
    <KeyboardAvoidingView
      behavior="padding"
      keyboardVerticalOffset={useHeaderHeightIfAny()}
      style={styles.fill}
    >
      <ScrollView
        {...scroll}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={[styles.content, sides, { paddingBottom: bar ? 0 : bottom }]}
      >
        <View style={[styles.column, stacked && styles.compactColumn]}>{children}</View>
      </ScrollView>
      {bar ? (
        <View style={[styles.bar, sides, { borderColor: border, paddingBottom: bottom }]}>
          <View style={styles.barColumn}>{bar}</View>
        </View>
      ) : null}
    </KeyboardAvoidingView>
  );
}

/**
 * `flexGrow` on both the content and the column lets a short page fill the height, while a long
 * one still scrolls. `compactColumn` only narrows the sides from 16 to 8 for large text.
 */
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
  bar: { alignItems: "center", borderTopWidth: StyleSheet.hairlineWidth },
  barColumn: {
    width: "100%",
    maxWidth: READABLE_COLUMN_WIDTH,
    paddingHorizontal: 16,
    paddingVertical: 12,
    gap: 12,
  },
  compactColumn: { paddingHorizontal: 8 },
});

/*
 * Renders the bar above the inbox, with the account button on one side and activity, search and
 * create on the other. Account and search navigate directly, while the activity toggle and the
 * create choices are passed up through callbacks. All the buttons share one component, which gives
 * them the same look and the same states for screen readers.
 */
import { router } from "expo-router";
import type { ReactNode } from "react";
import { ActivityIndicator, Pressable, Text, View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { useI18n } from "#i18n/t.ts";
import { showAlert } from "#platform/controls/alert.tsx";
import { pressShape } from "#platform/look/page-look.ts";
import { ariaState } from "#ui/controls/aria-state.ts";
import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { useMobileTokens, useThemedStyles } from "#ui/theme/appearance.ts";
import { createHomeStyles } from "../styles.ts";
import type { ColumnInsets, CreateAction } from "../types.ts";

export interface InboxHeaderProps {
  initials: string;
  activityMode: boolean;
  toggleActivityMode: () => void;
  runCreateAction: (action: CreateAction) => void;
  /** A bot is being made. */
  isCreating: boolean;
  /**
   * Added to the side paddings: a left inset of 20 gives 16 + 20 = 36.
   */
  columnInsets: ColumnInsets;
}

export function InboxHeader(props: InboxHeaderProps) {
  const { initials, activityMode, toggleActivityMode, runCreateAction, isCreating } = props;
  const { columnInsets } = props;
  const { t } = useI18n();
  const styles = useThemedStyles(createHomeStyles);
  const { foreground, primaryForeground } = useMobileTokens();
  const { top } = useSafeAreaInsets();

  // The choices stay available while a bot is being made, when only the plus gives way to a
  // spinner. Whoever supplies runCreateAction must therefore cope with a second "bot" in the
  // meantime.
  function askWhatToCreate() {
    const choices = [
      { text: t("New bot"), onPress: () => runCreateAction("bot") },
      { text: t("New group chat"), onPress: () => runCreateAction("group") },
      { text: t("New private space"), onPress: () => runCreateAction("space") },
    ];
    // The alert has no cancel button of its own, so being cancelable is what lets the user leave
    // without creating anything.
    showAlert(t("Create"), undefined, choices, { cancelable: true });
  }

  // The top inset counts as at least 20: without one the padding is 20 + 8 = 28, with an inset of
  // 47 it is 55.
  return (
    <View
      style={[
        styles.header,
        {
          paddingTop: Math.max(top, 20) + 8,
          paddingLeft: 16 + columnInsets.left,
          paddingRight: 16 + columnInsets.right,
        },
      ]}
    >
      <View style={styles.circleButton}>
        <HeaderButton accessibilityLabel={t("Account")} onPress={() => router.navigate("/account")}>
          <Text style={styles.profileInitials}>{initials}</Text>
        </HeaderButton>
      </View>
      <View style={styles.headerActions}>
        <HeaderButton
          accessibilityLabel={t("Activity")}
          active={activityMode}
          accent
          onPress={toggleActivityMode}
        >
          <NativeSymbol
            ios={activityMode ? "bell.fill" : "bell"}
            android={activityMode ? "notifications" : "notifications-outline"}
            size={20}
            color={activityMode ? primaryForeground : foreground}
          />
        </HeaderButton>
        <HeaderButton
          testID="home-search-button"
          accessibilityLabel={t("Search")}
          onPress={() => router.navigate("/search")}
        >
          <NativeSymbol ios="magnifyingglass" android="search-outline" size={20} />
        </HeaderButton>
        <HeaderButton accessibilityLabel={t("Create")} onPress={askWhatToCreate}>
          {isCreating ? (
            <ActivityIndicator size={20} color={foreground} />
          ) : (
            <NativeSymbol ios="plus" android="add" size={24} />
          )}
        </HeaderButton>
      </View>
    </View>
  );
}

interface HeaderButtonProps {
  testID?: string;
  accessibilityLabel: string;
  /** Makes the button a toggle. */
  active?: boolean;
  /** Stands out while it is active. */
  accent?: boolean;
  onPress: () => void;
  children: ReactNode;
}

/**
 * The remaining props are the test id, the label and the press handler. They are spread first, so
 * the role and state set after them win. A press gives the active look for a moment, but the
 * accent needs a button that is really active.
 */
function HeaderButton({ active, accent = false, children, ...press }: HeaderButtonProps) {
  const styles = useThemedStyles(createHomeStyles);
  // Undefined and false differ: without the prop the button has no selected state at all, while
  // false makes it a toggle that is off.
  const state = active === undefined ? undefined : { selected: active };
  return (
    <Pressable
      {...press}
      accessibilityRole="button"
      accessibilityState={state}
      {...ariaState("button", state)}
      hitSlop={4}
      style={({ pressed }) => [
        styles.headerButton,
        (active || pressed) && styles.headerButtonActive,
        active && accent && styles.headerButtonAccent,
        pressShape,
      ]}
    >
      {children}
    </Pressable>
  );
}

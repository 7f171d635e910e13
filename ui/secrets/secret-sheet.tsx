/*
 * Shows a modal with a cancel and a save button above a scrolling area for the caller's fields. It
 * keeps no state of its own: the caller says through props when saving is possible or under way,
 * and gets the presses back through two callbacks. The Cancel button and the system's request to
 * close both end in `onClose`, and both are blocked while saving. The window's width decides
 * between a centred card and a page that fills the window.
 */
import type { ReactNode } from "react";
import {
  KeyboardAvoidingView,
  Modal,
  ScrollView,
  StyleSheet,
  Text,
  useWindowDimensions,
  View,
} from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { useI18n } from "#i18n/t.ts";
import { useFocusReturn } from "#platform/input/use-focus-return.ts";
import { NativeActionButton } from "../controls/button.tsx";
import { useCloseOnLeave } from "../overlays/leaving.ts";
import { useMobileTokens } from "../theme/appearance.ts";
import { fontWeight } from "../theme/tokens.ts";

interface SecretSheetProps {
  title: string;
  /**
   * While false, "Save" is disabled and drawn as a secondary button, so `onSave` can't come from a
   * press on an unfinished form.
   */
  isReady: boolean;
  /** Meanwhile the sheet can't be cancelled. */
  isSaving: boolean;
  onSave: () => void;
  /** The `close` of `useSecretSheetClose`. */
  onClose: () => void;
  /** Give its fields `isOnCard`. */
  children: ReactNode;
}

/**
 * From this window width on, the sheet is a fading card over the overlay colour. At 599 it is
 * still a page that slides in and fills the window.
 */
const WIDE = 600;

/**
 * A page with "Cancel" and "Save" for typing secrets. Unlike a bottom sheet it can't be dragged
 * away, so its fields can be emptied before it goes. On a wide window it stands in the middle.
 */
export function SecretSheet(props: SecretSheetProps) {
  const { title, isReady, isSaving, onSave, onClose, children } = props;
  const { t } = useI18n();
  const { card, overlay, foreground } = useMobileTokens();
  const { top, bottom, left, right } = useSafeAreaInsets();
  // Read again whenever the window changes, so turning a device can switch the layout while the
  // sheet is open.
  const isWide = useWindowDimensions().width >= WIDE;
  // Margins, because `aroundCard` sets a padding on the same view and side paddings would replace
  // it. This way they add up: a top inset of 40 and the padding of 24 keep a card at least 64 from
  // the top.
  const insets = { marginTop: top, marginBottom: bottom, marginLeft: left, marginRight: right };
  useFocusReturn();
  useCloseOnLeave(onClose);

  return (
    <Modal
      transparent
      animationType={isWide ? "fade" : "slide"}
      statusBarTranslucent
      navigationBarTranslucent
      aria-label={title}
      onRequestClose={() => {
        // Android's back button ends up here without passing the disabled "Cancel", so the check
        // for a running save has to be repeated.
        if (!isSaving) onClose();
      }}
    >
      <KeyboardAvoidingView
        behavior="padding"
        style={[styles.window, { backgroundColor: isWide ? overlay : card }]}
      >
        <View style={[styles.page, insets, isWide && styles.aroundCard]}>
          <View
            accessibilityViewIsModal
            style={[isWide ? styles.card : styles.window, { backgroundColor: card }]}
          >
            <View style={styles.header}>
              <NativeActionButton
                label={t("Cancel")}
                prominence="secondary"
                fill={false}
                disabled={isSaving}
                onPress={onClose}
              />
              <NativeActionButton
                label={t("Save")}
                prominence={isReady ? "primary" : "secondary"}
                fill={false}
                disabled={!isReady}
                busy={isSaving}
                onPress={onSave}
              />
            </View>
            <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.content}>
              <Text role="heading" numberOfLines={2} style={[styles.title, { color: foreground }]}>
                {title}
              </Text>
              {children}
            </ScrollView>
          </View>
        </View>
      </KeyboardAvoidingView>
    </Modal>
  );
}

/**
 * `flexShrink` keeps a tall card within the window, so that its fields scroll instead of running
 * out of it. Without side insets a window of 600 leaves 600 - 2 * 24 = 552 for the card, and it
 * reaches its full 560 from 608 on.
 */
const styles = StyleSheet.create({
  window: { flex: 1 },
  page: { flex: 1 },
  aroundCard: { alignItems: "center", justifyContent: "center", padding: 24 },
  card: { width: "100%", maxWidth: 560, flexShrink: 1, borderRadius: 28, overflow: "hidden" },
  header: { flexDirection: "row", justifyContent: "space-between", gap: 12, padding: 20 },
  content: { gap: 12, paddingHorizontal: 20, paddingBottom: 24 },
  title: { fontSize: 24, lineHeight: 32, fontWeight: fontWeight.semibold, marginBottom: 4 },
});

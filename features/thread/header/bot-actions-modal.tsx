import { Modal, Pressable, ScrollView, StyleSheet, Text, View } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { withoutPressLook } from "#platform/look/page-look.ts";
import { androidRipple, withAlpha } from "#ui/controls/press.ts";
import { useHeaderHeightIfAny } from "#ui/controls/use-header-inset.ts";
import { useLeaving } from "#ui/hooks/leaving.ts";
import { useSplitView } from "#ui/split/split-view.ts";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { typeScale } from "#ui/theme/tokens.ts";
import type { BotAction } from "./bot-actions.ts";

export interface BotActionsModalProps {
  actions: readonly BotAction[];
  onClose: () => void;
}

export function BotActionsModal({ actions, onClose }: BotActionsModalProps) {
  const { t } = useI18n();
  const tokens = useMobileTokens();
  const { split } = useSplitView();
  const headerHeight = useHeaderHeightIfAny();
  useLeaving(onClose);

  /** The action may show an alert, which has to stand over the thread and not over this menu. */
  function choose({ onPress }: BotAction) {
    onClose();
    onPress();
  }

  return (
    <Modal transparent animationType="fade" aria-label={t("Bot actions")} onRequestClose={onClose}>
      <View style={[styles.page, split && styles.beside]}>
        {split ? <View style={[styles.header, { height: headerHeight }]} /> : null}
        {/* Before the backdrop, so that the focus starts in the menu. */}
        <View
          accessibilityViewIsModal
          style={[
            styles.card,
            split && styles.menu,
            { backgroundColor: tokens.popover, borderColor: tokens.glassStroke },
          ]}
        >
          <ScrollView bounces={false} contentContainerStyle={styles.rows}>
            {actions.map((action) => (
              <Pressable
                key={action.text}
                role="button"
                onPress={() => choose(action)}
                android_ripple={androidRipple(withAlpha(tokens.popoverForeground, 0.12))}
                style={styles.row}
              >
                <Text
                  style={[
                    styles.text,
                    { color: action.destructive ? tokens.destructive : tokens.popoverForeground },
                  ]}
                >
                  {action.text}
                </Text>
              </Pressable>
            ))}
          </ScrollView>
        </View>
        <Pressable
          role="button"
          aria-label={t("Cancel")}
          onPress={onClose}
          {...withoutPressLook}
          style={[StyleSheet.absoluteFill, styles.backdrop, { backgroundColor: tokens.overlay }]}
        />
      </View>
    </Modal>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, justifyContent: "center", padding: 24 },
  beside: { justifyContent: "flex-start", padding: 12, paddingTop: 0 },
  /** In a low window the menu may cover it. */
  header: { flexShrink: 1000, pointerEvents: "none" },
  backdrop: { zIndex: 0, cursor: "auto" },
  card: {
    zIndex: 1,
    width: "100%",
    maxWidth: 400,
    alignSelf: "center",
    flexShrink: 1,
    borderWidth: 1,
    borderRadius: 24,
    overflow: "hidden",
  },
  menu: { alignSelf: "flex-end", maxWidth: 280 },
  rows: { paddingVertical: 12 },
  row: { minHeight: 56, justifyContent: "center", paddingHorizontal: 24 },
  text: { ...typeScale.body, fontSize: 16 },
});

/*
 * Draws a line across the thread with a short label in its middle, which marks where unread
 * messages begin. To a screen reader the whole row is one separator with the fuller wording as its
 * label. With afterSeparator set, the top padding of 14 falls away.
 */
import { StyleSheet, Text, View } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { fontWeight, typeScale } from "#ui/theme/tokens.ts";

/** Stands above the first message that the reader hasn't seen. */
export function UnreadDivider({ afterSeparator = false }: { afterSeparator?: boolean }) {
  const { unread } = useMobileTokens();
  const { t } = useI18n();
  // One element serves on both sides of the label; flex 1 gives each side half of the width that
  // is left.
  const rule = <View style={[styles.rule, { backgroundColor: unread }]} />;
  return (
    <View
      accessible
      role="separator"
      accessibilityLabel={t("New messages")}
      style={[styles.divider, afterSeparator && { paddingTop: 0 }]}
    >
      {rule}
      <Text selectable={false} style={[styles.label, { color: unread }]}>
        {t("New")}
      </Text>
      {rule}
    </View>
  );
}

const styles = StyleSheet.create({
  divider: {
    flexDirection: "row",
    alignItems: "center",
    gap: 10,
    paddingTop: 14,
    paddingBottom: 8,
  },
  rule: { flex: 1, height: 1, opacity: 0.5 },
  label: {
    ...typeScale.footnote,
    fontWeight: fontWeight.semibold,
    letterSpacing: 0.5,
    textTransform: "uppercase",
    userSelect: "none",
  },
});

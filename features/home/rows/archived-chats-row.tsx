/*
 * Draws a button with the title "Archived", the number of chats and a chevron, and leaves to its
 * caller what a press does.
 */
import { Pressable, Text } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { textPressLook } from "#platform/look/page-look.ts";
import { useThemedStyles } from "#ui/theme/appearance.ts";
import { createHomeStyles } from "../styles.ts";
import { ForwardChevron } from "./section-chevron.tsx";

export interface ArchivedChatsRowProps {
  count: number;
  onPress: () => void;
}

export function ArchivedChatsRow({ count, onPress }: ArchivedChatsRowProps) {
  const { t } = useI18n();
  const styles = useThemedStyles(createHomeStyles);
  // Has to stay below the hooks, which must run in the same order on each render, also when the
  // count goes from 0 to 1 and the row appears.
  if (count < 1) return null;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${t("Archived")}, ${count}`}
      {...textPressLook}
      onPress={onPress}
      style={({ pressed }) => [styles.sectionToggle, pressed && styles.rowPressed]}
    >
      <Text style={styles.sectionTitle}>{t("Archived")}</Text>
      <Text style={styles.sectionCount}>{count}</Text>
      <ForwardChevron />
    </Pressable>
  );
}

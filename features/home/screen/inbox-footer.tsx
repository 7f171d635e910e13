/*
 * Closes the inbox list with an optional hint to create a bot and the row that leads to the
 * archived chats. The caller decides about the hint; the row gets the count as it is, zero
 * included.
 */
import { router } from "expo-router";
import { Text } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { useThemedStyles } from "#ui/theme/appearance.ts";
import { ArchivedChatsRow } from "../rows/archived-chats-row.tsx";
import { createHomeStyles } from "../styles.ts";

export interface InboxListFooterProps {
  createHint: boolean;
  archivedCount: number;
}

export function InboxListFooter({ createHint, archivedCount }: InboxListFooterProps) {
  const { t } = useI18n();
  const styles = useThemedStyles(createHomeStyles);
  return (
    <>
      {createHint ? <Text style={styles.empty}>{t("Tap + to create a bot")}</Text> : null}
      <ArchivedChatsRow count={archivedCount} onPress={() => router.navigate("/archived-bots")} />
    </>
  );
}

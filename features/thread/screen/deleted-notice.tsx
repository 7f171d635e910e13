/*
 * Tells that the chat is gone, with a shortened preview of the unsent text and a button that
 * copies it. Without any text there is no button.
 */
import { useState } from "react";
import { StyleSheet, View } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { copyText } from "#platform/device/clipboard.ts";
import { truncatePlainText } from "#shared/text/plain-text.ts";
import { ThreadErrorNotice } from "../run-errors/error-notice.tsx";

/**
 * Limits the preview alone; the button copies the whole text.
 */
const LONGEST_PREVIEW = 300;

/** Stands in the place of the composer, and gives back what was being written there. */
export function DeletedNotice({ readText }: { readText: () => string }) {
  const { t } = useI18n();
  // React calls `readText` for the first render only, so the text stays put through later ones.
  const [text] = useState(readText);
  return (
    <View style={styles.place}>
      <ThreadErrorNotice
        summary={t("This chat was deleted.")}
        error={truncatePlainText(text, LONGEST_PREVIEW)}
        action={text ? { label: t("Copy"), onPress: () => void copyText(text) } : undefined}
      />
    </View>
  );
}

const styles = StyleSheet.create({ place: { marginBottom: 24 } });

/*
 * Puts what it is given into the shared row boundary, with a translated notice as the text to show
 * instead; MessageColumn relies on this when it throws for blocks that can't be read.
 */
import type { ReactNode } from "react";
import { StyleSheet } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { RowBoundary } from "#ui/overlays/row-boundary.tsx";

/** A message or a call that can't be rendered fails alone. */
export function MessageBoundary({ record, children }: { record: unknown; children: ReactNode }) {
  const { t } = useI18n();
  return (
    <RowBoundary record={record} notice={t("This message can’t be shown.")} style={styles.line}>
      {children}
    </RowBoundary>
  );
}

const styles = StyleSheet.create({ line: { paddingVertical: 8, textAlign: "center" } });

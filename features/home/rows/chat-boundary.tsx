/*
 * Wraps one chat of the inbox in an error boundary with a translated notice, and styles it as a
 * row or as a tile.
 */
import type { ReactNode } from "react";
import { StyleSheet } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { RowBoundary } from "#ui/overlays/row-boundary.tsx";

interface ChatBoundaryProps {
  record: unknown;
  /**
   * Chooses the tile's style, whose width of 33.33% lets three stand in a line, since they add up
   * to 99.99%.
   */
  isTile?: boolean;
  children: ReactNode;
}

/** A row or a pinned tile of the inbox that can't be rendered fails alone. */
export function ChatBoundary({ record, isTile = false, children }: ChatBoundaryProps) {
  const { t } = useI18n();
  const style = isTile ? styles.tile : styles.row;
  return (
    <RowBoundary record={record} notice={t("This chat can’t be shown.")} style={style}>
      {children}
    </RowBoundary>
  );
}

const styles = StyleSheet.create({
  row: { paddingHorizontal: 16, paddingVertical: 14 },
  tile: { width: "33.33%", padding: 8, alignSelf: "center", textAlign: "center" },
});

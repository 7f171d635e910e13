/*
 * Draws the top row of the search sheet: a close button and, in the width that is left, the search
 * field. It keeps no state of its own: the query comes in as a prop and edits go out through
 * callbacks, so the parent decides what the field shows.
 */
import type { RefObject } from "react";
import { StyleSheet, type TextInputInstance, View } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { GlassIconButton } from "#ui/controls/glass.tsx";
import { SearchField } from "#ui/forms/search-field.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";

interface SearchBarProps {
  /**
   * Owned by the parent, which uses it to focus the field a second time once the sheet has opened.
   */
  fieldRef: RefObject<TextInputInstance | null>;
  query: string;
  onChange: (query: string) => void;
  onClose: () => void;
}

export function SearchBar({ fieldRef, query, onChange, onClose }: SearchBarProps) {
  const { t } = useI18n();
  const { accent, foreground } = useMobileTokens();

  return (
    <View style={styles.bar}>
      <GlassIconButton
        testID="search-sheet-close"
        accessibilityLabel={t("Close")}
        android="close"
        size={44}
        iconSize={20}
        color={foreground}
        fallbackStyle={{ backgroundColor: accent }}
        onPress={onClose}
      />
      <View style={styles.field}>
        <SearchField
          ref={fieldRef}
          testID="search-sheet-field"
          label={t("Search")}
          query={query}
          onChange={onChange}
          autoFocus
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { flexDirection: "row", gap: 10, paddingHorizontal: 16, paddingVertical: 8 },
  field: { flex: 1 },
});

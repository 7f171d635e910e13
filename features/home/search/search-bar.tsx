import type { RefObject } from "react";
import { StyleSheet, TextInput, type TextInputInstance, View } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { textField } from "#platform/input/text-field.ts";
import { GlassIconButton } from "#ui/controls/glass.tsx";
import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";

interface SearchBarProps {
  fieldRef: RefObject<TextInputInstance | null>;
  query: string;
  onChange: (query: string) => void;
  onClose: () => void;
}

export function SearchBar({ fieldRef, query, onChange, onClose }: SearchBarProps) {
  const { t } = useI18n();
  const { accent, foreground, mutedForeground } = useMobileTokens();

  function clear() {
    onChange("");
    fieldRef.current?.focus();
  }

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
      <View style={[styles.field, { backgroundColor: accent }]}>
        <NativeSymbol android="search-outline" size={18} color={mutedForeground} />
        <TextInput
          ref={fieldRef}
          testID="search-sheet-field"
          aria-label={t("Search")}
          placeholder={t("Search")}
          placeholderTextColor={mutedForeground}
          value={query}
          onChangeText={onChange}
          autoFocus
          autoCapitalize="none"
          autoComplete="off"
          autoCorrect={false}
          returnKeyType="search"
          blurOnSubmit={!textField.hasKeyboard()}
          style={[styles.input, { color: foreground }]}
        />
        {query === "" ? null : (
          <GlassIconButton
            accessibilityLabel={t("Clear")}
            android="close-circle"
            size={44}
            iconSize={18}
            onPress={clear}
          />
        )}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { flexDirection: "row", gap: 10, paddingHorizontal: 16, paddingVertical: 8 },
  field: {
    flex: 1,
    minHeight: 44,
    flexDirection: "row",
    alignItems: "center",
    gap: 8,
    paddingStart: 14,
    borderRadius: 22,
  },
  input: { flex: 1, minWidth: 0, alignSelf: "stretch", padding: 0, fontSize: 17 },
});

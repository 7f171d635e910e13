import { Stack } from "expo-router";
import { useMemo } from "react";
import { StyleSheet, TextInput } from "react-native";
import { textField } from "#platform/input/text-field.ts";
import { hasHeaderSearch } from "#platform/look/header-search.ts";
import { useMobileTokens } from "../theme/appearance.ts";

interface HeaderSearchProps {
  /** Also its name. */
  placeholder: string;
  onChange: (query: string) => void;
}

/** Goes at the top of a screen. Where the header can't hold it, the field stands in this place. */
export function HeaderSearch({ placeholder, onChange }: HeaderSearchProps) {
  const { foreground, mutedForeground, secondary } = useMobileTokens();
  const options = useMemo(
    () => ({
      headerSearchBarOptions: {
        placeholder,
        hideWhenScrolling: false,
        autoCapitalize: "none" as const,
        textColor: foreground,
        headerIconColor: foreground,
        hintTextColor: mutedForeground,
        onChangeText: (event: { nativeEvent: { text: string } }) =>
          onChange(event.nativeEvent.text),
        onCancelButtonPress: () => onChange(""),
        onClose: () => onChange(""),
      },
    }),
    [placeholder, onChange, foreground, mutedForeground],
  );
  if (hasHeaderSearch) return <Stack.Screen options={options} />;
  return (
    <TextInput
      role="searchbox"
      aria-label={placeholder}
      placeholder={placeholder}
      placeholderTextColor={mutedForeground}
      autoCapitalize="none"
      enterKeyHint="search"
      blurOnSubmit={!textField.hasKeyboard()}
      onChangeText={onChange}
      style={[styles.field, { color: foreground, backgroundColor: secondary }]}
    />
  );
}

const styles = StyleSheet.create({
  field: {
    minHeight: 44,
    marginHorizontal: 16,
    marginVertical: 4,
    paddingHorizontal: 16,
    borderRadius: 22,
    fontSize: 17,
  },
});

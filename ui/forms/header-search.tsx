import { Stack } from "expo-router";
import { useMemo, useState } from "react";
import { StyleSheet, View } from "react-native";
import { hasHeaderSearch } from "#platform/look/header-search.ts";
import { useMobileTokens } from "../theme/appearance.ts";
import { SearchField } from "./search-field.tsx";

interface HeaderSearchProps {
  /** Also its name. */
  placeholder: string;
  onChange: (query: string) => void;
}

/** Goes at the top of a screen. Where the header can't hold it, the field stands in this place. */
export function HeaderSearch({ placeholder, onChange }: HeaderSearchProps) {
  const { foreground, mutedForeground } = useMobileTokens();
  const [query, setQuery] = useState("");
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

  function search(text: string) {
    setQuery(text);
    onChange(text);
  }
  return (
    <View style={styles.place}>
      <SearchField label={placeholder} query={query} onChange={search} />
    </View>
  );
}

const styles = StyleSheet.create({ place: { marginHorizontal: 16, marginVertical: 4 } });

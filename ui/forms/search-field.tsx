import { type RefObject, useRef } from "react";
import type { TextInputInstance, TextInputProps } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { textField } from "#platform/input/text-field.ts";
import { GlassIconButton } from "../controls/glass.tsx";
import { FormField } from "./form-field.tsx";

interface SearchFieldProps extends Pick<TextInputProps, "autoFocus" | "testID"> {
  ref?: RefObject<TextInputInstance | null>;
  label: string;
  query: string;
  onChange: (query: string) => void;
}

/** The one field for searching, whatever it searches. */
export function SearchField({ ref, label, query, onChange, ...input }: SearchFieldProps) {
  const { t } = useI18n();
  const ownRef = useRef<TextInputInstance>(null);
  const field = ref ?? ownRef;

  function clear() {
    onChange("");
    field.current?.focus();
  }

  return (
    <FormField
      {...input}
      ref={field}
      isSearch
      label={label}
      value={query}
      onChangeText={onChange}
      autoCapitalize="none"
      autoComplete="off"
      autoCorrect={false}
      spellCheck={false}
      returnKeyType="search"
      blurOnSubmit={!textField.hasKeyboard()}
    >
      {query === "" ? null : (
        <GlassIconButton
          accessibilityLabel={t("Clear")}
          android="close-circle"
          size={40}
          iconSize={18}
          onPress={clear}
        />
      )}
    </FormField>
  );
}

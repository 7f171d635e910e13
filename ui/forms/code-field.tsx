import type { Ref } from "react";
import { StyleSheet, type TextInputInstance } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { fontWeight } from "../theme/tokens.ts";
import { CODE_LENGTH, codeDigits } from "./code-digits.ts";
import { FormField } from "./form-field.tsx";

interface CodeFieldProps {
  ref?: Ref<TextInputInstance>;
  code: string;
  error: string | undefined;
  onChange: (code: string) => void;
  /** Without a code it is the one in the field; with one, its last digit was just typed. */
  onSubmit: (code?: string) => void;
}

export function CodeField({ ref, code, error, onChange, onSubmit }: CodeFieldProps) {
  const { t } = useI18n();
  function edit(typed: string) {
    const digits = codeDigits(typed);
    if (digits === code) return;
    onChange(digits);
    if (digits.length === CODE_LENGTH) onSubmit(digits);
  }
  return (
    <FormField
      ref={ref}
      label={t("Code")}
      error={error}
      value={code}
      // No maxLength: it would cut a pasted "123-456" before the dash is gone.
      onChangeText={edit}
      onSubmitEditing={() => onSubmit()}
      autoFocus
      keyboardType="number-pad"
      autoComplete="one-time-code"
      textContentType="oneTimeCode"
      returnKeyType="go"
      style={[styles.code, code ? styles.digits : null]}
    />
  );
}

const styles = StyleSheet.create({
  code: {
    fontSize: 24,
    fontWeight: fontWeight.medium,
    fontVariant: ["tabular-nums"],
    textAlign: "center",
  },
  // The space after the last digit is made up for, so that the code stands in the middle.
  digits: { letterSpacing: 8, paddingLeft: 22 },
});

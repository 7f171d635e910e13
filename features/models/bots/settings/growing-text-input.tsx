import { useLayoutEffect, useRef } from "react";
import { StyleSheet, type TextInputInstance } from "react-native";
import { textField } from "#platform/input/text-field.ts";
import type { FormFieldProps } from "#ui/forms/form-field.tsx";
import { FormTextArea } from "#ui/forms/form-text-area.tsx";

/** A field that is always as tall as its text, so that only the page scrolls. */
export function GrowingTextInput(field: Omit<FormFieldProps, "next" | "ref" | "style">) {
  const input = useRef<TextInputInstance>(null);
  useLayoutEffect(() => textField.fitHeight(input.current), [field.value]);
  return <FormTextArea {...field} ref={input} scrollEnabled={false} style={styles.field} />;
}

const styles = StyleSheet.create({ field: { minHeight: 98, maxHeight: undefined } });

import { useLayoutEffect, useRef } from "react";
import { StyleSheet, type TextInputInstance } from "react-native";
import { textField } from "#platform/input/text-field.ts";
import { FormField, type FormFieldProps } from "#ui/forms/form-field.tsx";

/** Unlike `FormTextArea` it is always as tall as its text, so that only the page scrolls. */
export function GrowingTextInput(field: Omit<FormFieldProps, "next" | "ref" | "style">) {
  const input = useRef<TextInputInstance>(null);
  useLayoutEffect(() => textField.fitHeight(input.current), [field.value]);
  return (
    <FormField
      {...field}
      ref={input}
      multiline
      returnKeyType="default"
      scrollEnabled={false}
      style={[styles.field, textField.growing(12)]}
    />
  );
}

const styles = StyleSheet.create({
  field: { minHeight: 98, paddingVertical: 0, textAlignVertical: "top" },
});

import { StyleSheet } from "react-native";
import { textField } from "#platform/input/text-field.ts";
import { FormField, type FormFieldProps } from "./form-field.tsx";

/** A field of several lines, which grows with its text. Return breaks the line. */
export function FormTextArea({ style, ...field }: Omit<FormFieldProps, "next">) {
  return (
    <FormField
      multiline
      returnKeyType="default"
      {...field}
      style={[styles.area, textField.growing(12), style]}
    />
  );
}

const styles = StyleSheet.create({
  area: { minHeight: 120, maxHeight: 360, paddingVertical: 0, textAlignVertical: "top" },
});

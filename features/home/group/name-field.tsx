/*
 * Puts a visible "Name" caption above a form field and passes the field's props through.
 */
import { StyleSheet, Text, View } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { FormField, type FormFieldProps } from "#ui/forms/form-field.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { typeScale } from "#ui/theme/tokens.ts";

/** The name of a group or a space, under its caption. */
export function NameField(field: Omit<FormFieldProps, "label">) {
  const { t } = useI18n();
  const { mutedForeground } = useMobileTokens();
  // The caption is hidden from screen readers because the field carries the same label. `field` is
  // spread last, so a caller can replace the "done" key.
  return (
    <View style={styles.group}>
      <Text aria-hidden style={[typeScale.caption, { color: mutedForeground }]}>
        {t("Name")}
      </Text>
      <FormField label={t("Name")} returnKeyType="done" {...field} />
    </View>
  );
}

const styles = StyleSheet.create({ group: { gap: 8 } });

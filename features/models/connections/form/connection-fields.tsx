import { type ReactNode, useState } from "react";
import { StyleSheet, View } from "react-native";
import { FormField, type FormFieldProps } from "#ui/forms/form-field.tsx";
import { secretFieldTraits } from "#ui/secrets/secret-fields.ts";
import { SettingsGroup, SettingsSection } from "#ui/settings/settings-group.tsx";
import { SettingsRow } from "#ui/settings/settings-row.tsx";

/** What belongs together stands closer than the groups of a page. */
export function Block({ children }: { children: ReactNode }) {
  return <View style={styles.block}>{children}</View>;
}

interface ExactFieldProps extends FormFieldProps {
  /** Stands above the field. */
  title?: string;
}

/** For an address or an id, which the keyboard must leave as it is typed. */
export function ExactField({ title, ...field }: ExactFieldProps) {
  return (
    <SettingsSection label={title}>
      <FormField
        autoCapitalize="none"
        autoCorrect={false}
        spellCheck={false}
        autoComplete="off"
        returnKeyType="done"
        {...(title !== undefined && { placeholder: "" })}
        {...field}
      />
    </SettingsSection>
  );
}

export function SecretField(field: ExactFieldProps) {
  return <ExactField secureTextEntry {...secretFieldTraits("api_key")} {...field} />;
}

export function NumberField({
  digits,
  ...field
}: FormFieldProps & { digits: number; value: string }) {
  return (
    <ExactField
      title={field.label}
      inputMode="numeric"
      // Android would cut a saved value that is longer than what may be typed.
      maxLength={Math.max(digits, field.value.length)}
      {...field}
    />
  );
}

/** A row that shows and hides what stands below it. */
export function Disclosure({ title, children }: { title: string; children: ReactNode }) {
  const [isOpen, setOpen] = useState(false);
  return (
    <Block>
      <SettingsGroup>
        <SettingsRow
          title={title}
          chevron={isOpen ? "down" : "right"}
          accessibilityState={{ expanded: isOpen }}
          onPress={() => setOpen(!isOpen)}
        />
      </SettingsGroup>
      {isOpen ? children : null}
    </Block>
  );
}

const styles = StyleSheet.create({ block: { gap: 12 } });
